import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { isPermissionDenied } from '@/platform/images'
import { closeCamera, hasTorch, openCamera, setTorch, type Facing } from '@/platform/liveCamera'
import { onPageHide, onPageShow, useTimers } from '@/utils/screen/page'

/** Number of consecutive errors before one is reported; until then the camera is restarted. */
const MAX_FAILURES = 2
const RETRY_DELAY_MS = 1000

/** Runs the camera only while the page is visible, because other apps cannot use it at the same time. */
export function useCamera(onRefused: () => void) {
  const { after } = useTimers()
  const stream = shallowRef<MediaStream>()
  /** Why there is no picture; undefined while the camera starts. */
  const trouble = ref<'refused' | 'failed'>()
  const facing = ref<Facing>('back')
  const torch = ref<'none' | 'off' | 'on'>('none')
  let failures = 0
  let lastAttempt = 0

  function stop() {
    lastAttempt++
    if (stream.value) closeCamera(stream.value)
    stream.value = undefined
    torch.value = 'none'
  }

  async function start() {
    stop()
    const attempt = lastAttempt
    trouble.value = undefined
    try {
      const opened = await openCamera(facing.value)
      if (attempt !== lastAttempt) return closeCamera(opened)
      // another app or the system has taken the camera
      opened.getVideoTracks()[0]!.onended = () => attempt === lastAttempt && handleError(new Error('The camera has ended'))
      stream.value = opened
      failures = 0
    } catch (error) {
      if (attempt === lastAttempt) handleError(error)
    }
  }

  function handleError(error: unknown) {
    console.warn('[Camera]', error)
    stop()
    if (isPermissionDenied(error)) {
      trouble.value = 'refused'
      onRefused()
    } else if (++failures < MAX_FAILURES) {
      const attempt = lastAttempt
      after(RETRY_DELAY_MS, () => attempt === lastAttempt && void start())
    } else {
      trouble.value = 'failed'
    }
  }

  onPageShow(() => void start())
  onPageHide(stop)
  onScopeDispose(stop)

  return reactive({
    stream,
    trouble,
    torch,
    retry() {
      failures = 0
      void start()
    },
    /** Must be called when the video plays: torch support is unknown before. */
    running: () => (torch.value = stream.value && hasTorch(stream.value) ? 'off' : 'none'),
    async toggleTorch() {
      const now = torch.value === 'on' ? 'off' : 'on'
      try {
        await setTorch(stream.value!, now === 'on')
        torch.value = now
      } catch (error) {
        console.warn('[Camera] No torch:', error)
        torch.value = 'none'
      }
    },
    turn() {
      facing.value = facing.value === 'back' ? 'front' : 'back'
      void start()
      return facing.value
    },
  })
}
