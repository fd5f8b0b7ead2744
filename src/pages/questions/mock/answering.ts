import type { Ref } from 'vue'
import { computed, onUnmounted, ref, shallowRef, watch } from 'vue'
import { storage } from '@/platform/storage'
import { device, hears, letGo, record } from './recording'

/**
 * One answer at a time, spoken into the microphone or typed where there is none. It pauses while nobody sees the room;
 * `lost` hears when the phone has taken the microphone away, say for a call.
 */
export function useAnswer(
  { mockIntId, without }: { mockIntId: string, without?: string },
  covered: Ref<boolean>,
  lost: () => unknown,
) {
  const stream = shallowRef<MediaStream>()
  const types = computed(() => !stream.value)
  /** The page was left. */
  let gone = false
  /** Nobody has answered whether it may listen. */
  let isOverlooked = false
  /** Asks for the microphone, and again once it was taken away. */
  async function listen() {
    if (gone || without === 'microphone' || isOverlooked || hears(stream.value))
      return
    letGo(stream.value)
    const asked = Date.now()
    stream.value = (without !== 'camera' && await device({ audio: true, video: { facingMode: 'user', width: 480 } })) || await device({ audio: true })
    if (gone)
      return letGo(stream.value)
    isOverlooked = !stream.value && Date.now() - asked > 15_000
    stream.value?.getAudioTracks().forEach(track => track.onended = lost)
  }

  let recording: ReturnType<typeof record> | undefined
  /** The question that is being answered; 0 for none. */
  let answering = 0
  const typed = ref('')
  const draft = `draft.mockInterview.${mockIntId}` as const
  watch(typed, text => answering && storage.set(draft, { questionNum: answering, text }))

  /** Answers whether it has begun: until it may listen, the page may be left, or the answer typed. */
  async function begin(questionNum: number) {
    answering = questionNum
    await listen()
    if (gone || answering !== questionNum)
      return false
    try {
      recording = stream.value && record(stream.value)
      recording?.pause(covered.value)
    }
    catch (fault) {
      console.warn('typing in place of recording', fault)
      letGo(stream.value)
      stream.value = undefined
    }
    const kept = (storage.get(draft) || {}) as { questionNum?: number, text?: string }
    typed.value = types.value && kept.questionNum === questionNum ? kept.text ?? '' : ''
    return true
  }

  async function end() {
    answering = 0
    const text = typed.value.trim()
    // It would stand below the next question until that may listen.
    typed.value = ''
    const recorded = await recording?.stop()
    recording = undefined
    return { text, audio: recorded?.audio, pauseTime: recorded?.pauseTime ?? 0 }
  }

  /** What was said so far doesn't count. */
  function drop() {
    void recording?.stop()
    recording = undefined
  }

  watch(covered, (isCovered) => {
    recording?.pause(isCovered)
    stream.value?.getTracks().forEach(track => track.enabled = !isCovered)
    // After a call some phones never give the sound back.
    if (!isCovered)
      setTimeout(() => !covered.value && !hears(stream.value) && lost(), 2000)
  })

  onUnmounted(() => {
    gone = true
    void recording?.stop()
    letGo(stream.value)
  })
  const records = () => !!recording
  const forget = () => storage.remove(draft)
  return { stream, types, typed, listen, begin, end, drop, records, forget }
}
