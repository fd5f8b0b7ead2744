import { promiseTimeout } from '@vueuse/core'

const types = ['audio/webm;codecs=opus', 'audio/mp4', 'audio/ogg;codecs=opus']
/** Below this loudness nobody speaks. */
const silence = 0.01
const step = 0.2

/** How loud it is at a microphone, from 0 to 1; nothing before it can be heard. */
function meter(stream: MediaStream) {
  const context = new AudioContext()
  const ear = context.createAnalyser()
  context.createMediaStreamSource(stream).connect(ear)
  const wave = new Float32Array(ear.fftSize)
  return {
    loudness() {
      // A page that was opened by a link hears nothing before the first tap.
      if (context.state === 'suspended')
        void context.resume()
      ear.getFloatTimeDomainData(wave)
      return context.state === 'running' ? Math.hypot(...wave) / Math.sqrt(wave.length) : undefined
    },
    close: () => context.close(),
  }
}

/** Records what is said into the microphone, and measures how long nobody speaks. */
export function record(stream: MediaStream) {
  const recorder = new MediaRecorder(new MediaStream(stream.getAudioTracks()), {
    mimeType: types.find(type => MediaRecorder.isTypeSupported(type)),
    audioBitsPerSecond: 32_000,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const stopped = new Promise<void>(done => recorder.onstop = () => done())
  recorder.start(1000)

  const { loudness, close } = meter(stream)
  let pauseTime = 0
  const timer = setInterval(() => {
    if (recorder.state === 'recording' && (loudness() ?? 1) < silence)
      pauseTime += step
  }, step * 1000)

  return {
    pause(on: boolean) {
      if (recorder.state !== 'inactive')
        recorder[on ? 'pause' : 'resume']()
    },
    async stop() {
      clearInterval(timer)
      void close()
      if (recorder.state !== 'inactive')
        recorder.stop()
      // After a call some phones forget to say so. What was heard until then is there.
      await Promise.race([stopped, promiseTimeout(2000)])
      const audio = new Blob(pieces, { type: recorder.mimeType })
      return { audio: audio.size ? audio : undefined, pauseTime: Math.round(pauseTime) }
    },
  }
}

/** Whether a microphone is there, and not lent to another app. */
export const hears = (stream?: MediaStream) => !!stream?.getAudioTracks().some(({ readyState, muted }) => readyState === 'live' && !muted)

export const letGo = (stream?: MediaStream) => stream?.getTracks().forEach(track => track.stop())
/**
 * Asks for the microphone or the camera; nothing where there is none, or the user declines. Some browsers never answer
 * where their question was overlooked.
 */
export async function device(wanted: MediaStreamConstraints) {
  const asked = navigator.mediaDevices?.getUserMedia(wanted).catch(() => undefined)
  const given = await Promise.race([asked, promiseTimeout(20_000)])
  if (!given)
    void asked?.then(letGo)
  return given || undefined
}
