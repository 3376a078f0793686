import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { isPermissionDenied } from '@/platform/images'
import { closeCamera, hasTorch, openCamera, setTorch, type CameraFacing } from '@/platform/liveCamera'
import { onPageHide, onPageShow, useTimers } from '@/utils/screen/page'

/** After this many errors in a row, the camera is no longer restarted and the user sees an error. */
const MAX_FAILURES = 2
const RESTART_DELAY_MS = 1000

/** Runs the camera only while the page is visible, because other apps cannot use it at the same time. */
export function useCamera(onPermissionDenied: () => void) {
  const { after } = useTimers()
  const stream = shallowRef<MediaStream>()
  /** Why the camera cannot be used; undefined while it starts or runs. */
  const errorType = ref<'permissionDenied' | 'failed'>()
  const facing = ref<CameraFacing>('back')
  const torch = ref<'unavailable' | 'off' | 'on'>('unavailable')
  let failures = 0
  /** Incremented when the camera starts or stops, so that results of earlier starts can be ignored. */
  let currentAttempt = 0

  function stop() {
    currentAttempt++
    if (stream.value) closeCamera(stream.value)
    stream.value = undefined
    torch.value = 'unavailable'
  }

  async function start() {
    stop()
    const attempt = currentAttempt
    errorType.value = undefined
    try {
      const newStream = await openCamera(facing.value)
      if (attempt !== currentAttempt) return closeCamera(newStream)
      // the track ends when the system or another app takes the camera
      newStream.getVideoTracks()[0]!.onended = () =>
        attempt === currentAttempt && handleError(new Error('The camera has ended'))
      stream.value = newStream
      failures = 0
    } catch (error) {
      if (attempt === currentAttempt) handleError(error)
    }
  }

  function handleError(error: unknown) {
    console.warn('[Camera]', error)
    stop()
    if (isPermissionDenied(error)) {
      errorType.value = 'permissionDenied'
      onPermissionDenied()
    } else if (++failures < MAX_FAILURES) {
      const attempt = currentAttempt
      after(RESTART_DELAY_MS, () => attempt === currentAttempt && void start())
    } else {
      errorType.value = 'failed'
    }
  }

  /** Starts the camera after the user has opened the page or tapped "retry", with a new count of failures. */
  function startAnew() {
    failures = 0
    void start()
  }

  onPageShow(startAnew)
  onPageHide(stop)
  onScopeDispose(stop)

  return reactive({
    stream,
    errorType,
    torch,
    retry: startAnew,
    /** Detects whether the camera has a torch. Call this when the video plays: browsers do not know it earlier. */
    detectTorch: () => (torch.value = stream.value && hasTorch(stream.value) ? 'off' : 'unavailable'),
    async toggleTorch() {
      const newState = torch.value === 'on' ? 'off' : 'on'
      try {
        await setTorch(stream.value!, newState === 'on')
        torch.value = newState
      } catch (error) {
        console.warn('[Camera] No torch:', error)
        torch.value = 'unavailable'
      }
    },
    /** Switches between the front and the back camera, and returns the new one. */
    switchFacing() {
      facing.value = facing.value === 'back' ? 'front' : 'back'
      void start()
      return facing.value
    },
  })
}
