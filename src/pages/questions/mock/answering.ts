import type { Ref } from 'vue'
import { computed, onUnmounted, ref, shallowRef, watch } from 'vue'
import { storage } from '@/platform/storage'
import { hasMicrophone, record, release, requestDevice } from './recording'

/**
 * Records the current answer, or lets the user type it if there is no microphone. Recording pauses while the page is
 * `covered`. `onLost` is called when the phone takes the microphone away, say for a call.
 */
export function useAnswer(
  { mockIntId, without }: { mockIntId: string, without?: string },
  covered: Ref<boolean>,
  onLost: () => unknown,
) {
  const stream = shallowRef<MediaStream>()
  const isTyping = computed(() => !stream.value)
  /** Whether the user has left the page. */
  let isGone = false
  /** Whether the user has ignored the browser's question for permission. */
  let isIgnored = false
  /** Requests the microphone, unless it is available already. */
  async function listen() {
    if (isGone || without === 'microphone' || isIgnored || hasMicrophone(stream.value))
      return
    release(stream.value)
    const asked = Date.now()
    const withCamera = { audio: true, video: { facingMode: 'user', width: 480 } }
    stream.value = (without !== 'camera' && await requestDevice(withCamera)) || await requestDevice({ audio: true })
    if (isGone)
      return release(stream.value)
    isIgnored = !stream.value && Date.now() - asked > 15_000
    stream.value?.getAudioTracks().forEach(track => track.onended = onLost)
  }

  let recording: ReturnType<typeof record> | undefined
  /** The number of the question that is being answered, or 0. */
  let answering = 0
  const typed = ref('')
  const draft = `draft.mockInterview.${mockIntId}` as const
  watch(typed, text => answering && storage.set(draft, { questionNum: answering, text }))

  /** Returns false if the page was left, or the question answered, before the user has allowed the microphone. */
  async function begin(questionNum: number) {
    answering = questionNum
    await listen()
    if (isGone || answering !== questionNum)
      return false
    try {
      recording = stream.value && record(stream.value)
      recording?.pause(covered.value)
    }
    catch (fault) {
      console.warn('typing in place of recording', fault)
      release(stream.value)
      stream.value = undefined
    }
    const stored = (storage.get(draft) || {}) as { questionNum?: number, text?: string }
    typed.value = isTyping.value && stored.questionNum === questionNum ? stored.text ?? '' : ''
    return true
  }

  async function end() {
    answering = 0
    const text = typed.value.trim()
    // Empties the text field, which is also used for the next question.
    typed.value = ''
    const recorded = await recording?.stop()
    recording = undefined
    return { text, audio: recorded?.audio, silentShare: recorded?.silentShare ?? 0 }
  }

  /** Discards the recording. */
  function discard() {
    void recording?.stop()
    recording = undefined
  }

  watch(covered, (isCovered) => {
    recording?.pause(isCovered)
    stream.value?.getTracks().forEach(track => track.enabled = !isCovered)
    // Some phones don't return the microphone after a call. Two seconds later, `onLost` reports that.
    if (!isCovered)
      setTimeout(() => !covered.value && !hasMicrophone(stream.value) && onLost(), 2000)
  })

  onUnmounted(() => {
    isGone = true
    void recording?.stop()
    release(stream.value)
  })
  const isRecording = () => !!recording
  const forget = () => storage.remove(draft)
  return { stream, isTyping, typed, listen, begin, end, discard, isRecording, forget }
}
