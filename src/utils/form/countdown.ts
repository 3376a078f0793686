import { computed, ref } from 'vue'
import { t } from '@/locale/translator'
import { useTimers } from '@/utils/screen/page'
import { mayHaveArrived, NoResponseError } from '@/utils/server/errors'

const COUNTDOWN_SECONDS = 60

/**
 * A countdown of 60 seconds that continues while the app is in the background. `onEnd` is called when the time is up,
 * but not by `stop`.
 */
export function useCountdown(onEnd?: () => void) {
  const remainingTime = ref(0)
  const { every } = useTimers()
  let stopTicking = () => {}

  function stop() {
    stopTicking()
    remainingTime.value = 0
  }
  function start() {
    stop()
    const end = Date.now() + COUNTDOWN_SECONDS * 1000
    remainingTime.value = COUNTDOWN_SECONDS
    stopTicking = every(1000, () => {
      // setting the device's clock back must not extend the countdown
      remainingTime.value = Math.max(0, Math.min(remainingTime.value - 1, Math.ceil((end - Date.now()) / 1000)))
      if (remainingTime.value > 0) return
      stop()
      onEnd?.()
    })
  }

  /**
   * Sends a request that contains a one-time code. If the response is lost, the code may already be used: the countdown
   * ends, so that the user can request a new one.
   */
  async function submitCode<T>(sendRequest: () => Promise<T>) {
    try {
      return await sendRequest()
    } catch (error) {
      if (!mayHaveArrived(error)) throw error
      stop()
      throw new NoResponseError(t('login.codeMayBeUsed'), { cause: error })
    }
  }
  return { remainingTime, start, stop, submitCode }
}

/** State of a button that requests a code: disabled during the countdown, with the remaining time as its text. */
export function useCodeCountdown() {
  const { remainingTime, start, stop, submitCode } = useCountdown()
  const disabled = computed(() => remainingTime.value > 0)
  return {
    disabled,
    text: computed(() =>
      disabled.value ? `${t('sendVerifyCode.remaining')} ${remainingTime.value}s` : t('sendVerifyCode.getCode'),
    ),
    /** Starts the countdown if it is not running. Does not request the code. */
    sendCode: () => disabled.value || start(),
    stop,
    submitCode,
  }
}
