/*
 * Takes a mock interview of five questions in a browser with simulated devices, reloads the page
 * before the third answer, and loses the connection before the fifth. The interview must continue
 * at the same question, the unsent answer must arrive after reconnecting, and the report must
 * offer a recording that plays to its end.
 */
import { expect, it } from 'vitest'
import { openInBrowser } from './openInBrowser'

/** Simulates a camera with a black picture, and a microphone with a tone. */
function simulateDevices() {
  navigator.mediaDevices.getUserMedia = async ({ audio, video }: MediaStreamConstraints = {}) => {
    const stream = new MediaStream()
    if (video) {
      const canvas = document.createElement('canvas')
      canvas.getContext('2d')!.fillRect(0, 0, 9, 9)
      stream.addTrack(canvas.captureStream(5).getTracks()[0])
    }
    if (audio) {
      const context = new AudioContext()
      const tone = context.createOscillator()
      const destination = context.createMediaStreamDestination()
      tone.connect(destination)
      tone.start()
      stream.addTrack(destination.stream.getTracks()[0])
    }
    return stream
  }
}

it('an interrupted interview continues at the same question, and its recordings can be played', async () => {
  const { page, faults, services, user } = await openInBrowser('/pages/mockInterview/choosePosition?jobOneId=2', { as: { tel: '13800000000' } })
  services.aiPoints.add(user, 10, '')
  // An init script only runs in documents that load later, as after the reload below. The open
  // page needs the separate call.
  await page.addInitScript(simulateDevices)
  await page.evaluate(simulateDevices)
  await page.getByText('产品经理', { exact: true }).click()
  await page.getByText('跳过，直接开始').click()
  await page.getByText('开始面试').click()

  // Records one answer from start to finish. The last question has a different button, because no
  // other follows it.
  const answer = async (number: number) => {
    await page.getByText(`第${number}题，共5题`).waitFor()
    await page.getByText('跳过朗读').click()
    await page.getByText('想好了，开始回答').click()
    await page.getByText(/录音 0[23]/).waitFor()
    await page.waitForTimeout(1100)
    await page.getByText('回答完毕').click()
    await page.getByText(number < 5 ? '下一题' : '结束面试', { exact: true }).click()
  }
  await page.getByText('跳过朗读').click()
  await answer(1)
  await answer(2)
  await page.getByText('第3题，共5题').waitFor()
  await page.reload()
  await page.getByText('跳过朗读').click()
  await answer(3)
  await answer(4)
  await page.getByText('第5题，共5题').waitFor()
  // Answers that couldn't be sent without a connection are sent by the next page.
  await page.context().setOffline(true)
  await answer(5)
  // Waits until the app reports the unsent answer, so that the connection doesn't return before
  // sending has failed.
  await page.getByText(/还有.个回答在这台手机上/).waitFor()
  await page.context().setOffline(false)
  await page.getByText('查看面试评价').click()
  await page.getByText('查看报告').click()
  await page.getByText('分数怎么来').waitFor({ timeout: 20_000 })

  const { duration, played } = await page.locator('audio').evaluate(async (audio: HTMLAudioElement) => {
    // A recorded file can report an infinite duration until the browser has searched it to its
    // end. The loop waits until the real length is known and the position is back at 0.
    while (audio.duration === Infinity || audio.currentTime)
      await new Promise(done => setTimeout(done, 50))
    const { duration } = audio
    // Browsers may refuse to play sound without a tap by the user, but allow it when muted.
    audio.muted = true
    await audio.play()
    await new Promise(ended => audio.onended = ended)
    return { duration, played: audio.currentTime }
  })
  expect(played).toBeGreaterThan(0.8)
  // The duration is already known before the recording has been played.
  expect(duration).toBeCloseTo(played, 0)
  // Failed requests are expected while the test is offline, and any other fault still fails it.
  expect(faults.filter(fault => !fault.includes('ERR_INTERNET_DISCONNECTED'))).toEqual([])
})
