import { BufferTarget, EncodedAudioPacketSource, EncodedPacket, Mp4OutputFormat, Output } from 'mediabunny'
import { expect, it } from 'vitest'
import { callsFrom } from '../../../tests/calls'
import { createServer } from '../../app'

it('an interview with a company begins as any, asks what is spoken there, and goes on about the job', async () => {
  let now = Date.parse('2026-03-01T08:00:00')
  const { fetch, services: { aiPoints, bank, sessions, users } } = createServer({ now: () => new Date(now) })
  const user = users.create({})
  aiPoints.add(user, 10, '测试')
  const call = callsFrom(sessions.start(user), fetch)
  const set = bank.sets.find({ jobName: '产品经理' })[0]
  const { companyId, jobId, jobName } = set
  await call('app/project/interviewmockinfo/generateMockInterviewFromCompanyJob', { id: 'company-1', companyId, jobId, jobName })
  now += 2000
  const { interviewMockInfo } = await call('app/project/interviewmockinfo/getMockInterviewInfo?mockInterviewId=company-1')
  const asked = interviewMockInfo.interviewMockGenerateList.map(({ question }: { question: string }) => question)
  const spoken = bank.questionsOf(set).filter(({ topics }) => topics.includes('面试')).map(({ question }) => question)
  expect(spoken).toHaveLength(3)
  expect(asked).toEqual([expect.stringContaining('自己'), ...spoken, expect.any(String)])
  expect(bank.questionsOf(set).map(({ question }) => question)).not.toContain(asked[4])
})

it('what an older iPhone has recorded, piece by piece, is kept as a whole that tells its length', async () => {
  let now = Date.parse('2026-03-01T08:00:00')
  const { fetch, services: { aiPoints, mockInterviews, sessions, users } } = createServer({ now: () => new Date(now) })
  const user = users.create({})
  aiPoints.add(user, 10, '测试')
  const token = sessions.start(user)
  const call = callsFrom(token, fetch)
  await call('app/project/interviewmockinfo/v2/generateMockInterview', { id: 'recorded-1', jobName: '护士', payType: 0, payLinkId: 0 })
  now += 2000
  await call('app/project/interviewmockinfo/getMockInterviewInfo?mockInterviewId=recorded-1')
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: 'fragmented' }), target: new BufferTarget() })
  const voice = new EncodedAudioPacketSource('aac')
  output.addAudioTrack(voice)
  await output.start()
  const decoderConfig = { codec: 'mp4a.40.2', numberOfChannels: 1, sampleRate: 44_100, description: new Uint8Array([0x12, 0x08]) }
  for (const second of [0, 1, 2])
    await voice.add(new EncodedPacket(new Uint8Array(9), 'key', second, 1), { decoderConfig })
  await output.finalize()
  const body = new FormData()
  body.append('mockInterviewId', 'recorded-1')
  body.append('questionNum', '1')
  body.append('audioFile', new File([output.target.buffer!], 'answer'))
  await fetch(new Request('http://localhost/halvorin/app/project/interviewmockinfo/uploadvideoToAliOSS', { method: 'POST', headers: { token }, body }))
  const { voiceUrl } = mockInterviews.get('recorded-1', user).questions[0].answer!
  const kept = await (await fetch(new Request(`http://localhost/file/images/${voiceUrl}`))).text()
  expect([kept.includes('moov'), kept.includes('moof')]).toEqual([true, false])
})
