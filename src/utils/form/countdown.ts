import { computed, ref } from 'vue'
import { t } from '@/locale/translator'
import { useTimers } from '@/utils/screen/page'
import { mayHaveArrived, NoResponseError } from '@/utils/server/errors'

const COUNTDOWN_SECONDS = 60

/** Sixty seconds, told second by second. They pass while the app is away as well, as it is when the user looks for a code. */
export function useCountdown(ended?: () => void) {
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
      // a clock that was set back does not make the wait longer
      remainingTime.value = Math.max(0, Math.min(remainingTime.value - 1, Math.ceil((end - Date.now()) / 1000)))
      if (remainingTime.value > 0) return
      stop()
      ended?.()
    })
  }

  /** Sends a one-time code. If the response is lost, the code may be used up: a new one can be requested at once. */
  async function submitCode<T>(send: () => Promise<T>) {
    try {
      return await send()
    } catch (failure) {
      if (!mayHaveArrived(failure)) throw failure
      stop()
      throw new NoResponseError(t('login.codeMayBeUsed'), { cause: failure })
    }
  }
  return { remainingTime, start, stop, submitCode }
}

/** What a button that asks for a code binds to: once pressed it waits, and says for how long. */
export function useCodeCountdown() {
  const { remainingTime, start, stop, submitCode } = useCountdown()
  const disabled = computed(() => remainingTime.value > 0)
  return {
    disabled,
    text: computed(() => (disabled.value ? `${t('sendVerifyCode.remaining')} ${remainingTime.value}s` : t('sendVerifyCode.getCode'))),
    sendCode: () => disabled.value || start(),
    stop,
    submitCode,
  }
}
