import { onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { isPermissionDenied } from '@/platform/images'
import { closeCamera, hasTorch, openCamera, setTorch, type Facing } from '@/platform/liveCamera'
import { onPageHide, onPageShow, useTimers } from '@/utils/screen/page'

/** The second failure in a row is told; after the first one the camera is tried again. */
const MAX_FAILURES = 2
const SECOND_TRY = 1000

/** The camera runs for as long as its screen is on view: nothing else on the phone can use it meanwhile. */
export function useCamera(refused: () => void) {
  const { after } = useTimers()
  const stream = shallowRef<MediaStream>()
  /** Why there is no picture; nothing while it is about to start. */
  const trouble = ref<'refused' | 'failed'>()
  const facing = ref<Facing>('back')
  const torch = ref<'none' | 'off' | 'on'>('none')
  let failures = 0
  let lastTry = 0

  function stop() {
    lastTry++
    if (stream.value) closeCamera(stream.value)
    stream.value = undefined
    torch.value = 'none'
  }

  async function start() {
    stop()
    const mine = lastTry
    trouble.value = undefined
    try {
      const opened = await openCamera(facing.value)
      if (mine !== lastTry) return closeCamera(opened)
      // another app takes the camera, or the system does
      opened.getVideoTracks()[0]!.onended = () => mine === lastTry && failed(new Error('The camera has ended'))
      stream.value = opened
      failures = 0
    } catch (error) {
      if (mine === lastTry) failed(error)
    }
  }

  function failed(error: unknown) {
    console.warn('[Camera]', error)
    stop()
    if (isPermissionDenied(error)) {
      trouble.value = 'refused'
      refused()
    } else if (++failures < MAX_FAILURES) {
      const mine = lastTry
      after(SECOND_TRY, () => mine === lastTry && void start())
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
    /** To be called when the picture runs: only then does the camera tell whether it has a torch. */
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
