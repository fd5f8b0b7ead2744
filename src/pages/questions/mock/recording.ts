import { promiseTimeout } from '@vueuse/core'

const recordingTypes = ['audio/webm;codecs=opus', 'audio/mp4', 'audio/ogg;codecs=opus']
/** The loudness, from 0 to 1, below which the user isn't speaking. */
const silence = 0.01
/** Milliseconds between measurements. */
const interval = 200

/** Measures the loudness, from 0 to 1; `undefined` if it isn't available yet. */
function loudnessMeter(stream: MediaStream) {
  const context = new AudioContext()
  const analyser = context.createAnalyser()
  context.createMediaStreamSource(stream).connect(analyser)
  const wave = new Float32Array(analyser.fftSize)
  return {
    loudness() {
      // If the page was opened by a link, browsers don't process sound before the first tap.
      if (context.state === 'suspended')
        void context.resume()
      analyser.getFloatTimeDomainData(wave)
      return context.state === 'running' ? Math.hypot(...wave) / Math.sqrt(wave.length) : undefined
    },
    close: () => context.close(),
  }
}

/** Records the microphone, and measures which share of the recording is silent, from 0 to 1. */
export function record(stream: MediaStream) {
  const recorder = new MediaRecorder(new MediaStream(stream.getAudioTracks()), {
    mimeType: recordingTypes.find(type => MediaRecorder.isTypeSupported(type)),
    audioBitsPerSecond: 32_000,
  })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const stopped = new Promise<void>(done => recorder.onstop = () => done())
  recorder.start(1000)

  const { loudness, close } = loudnessMeter(stream)
  let measurements = 0
  let silentMeasurements = 0
  const timer = setInterval(() => {
    const current = recorder.state === 'recording' ? loudness() : undefined
    if (current === undefined)
      return
    measurements++
    if (current < silence)
      silentMeasurements++
  }, interval)

  return {
    pause(isPaused: boolean) {
      if (recorder.state !== 'inactive')
        recorder[isPaused ? 'pause' : 'resume']()
    },
    async stop() {
      clearInterval(timer)
      void close()
      if (recorder.state !== 'inactive')
        recorder.stop()
      // Some phones don't report the end after a call. The recording until then is available.
      await Promise.race([stopped, promiseTimeout(2000)])
      const audio = new Blob(pieces, { type: recorder.mimeType })
      return { audio: audio.size ? audio : undefined, silentShare: silentMeasurements / Math.max(measurements, 1) }
    },
  }
}

/** Whether there is a microphone that isn't used by another app. */
export const hasMicrophone = (stream?: MediaStream) => !!stream?.getAudioTracks().some(({ readyState, muted }) => readyState === 'live' && !muted)

export const release = (stream?: MediaStream) => stream?.getTracks().forEach(track => track.stop())
/**
 * Requests the microphone or the camera. Returns `undefined` if there is none, or if the user declines. Some browsers
 * don't respond if the user ignores their question, so that there is a time limit.
 */
export async function requestDevice(wanted: MediaStreamConstraints) {
  const request = navigator.mediaDevices?.getUserMedia(wanted).catch(() => undefined)
  const stream = await Promise.race([request, promiseTimeout(20_000)])
  if (!stream)
    void request?.then(release)
  return stream || undefined
}
