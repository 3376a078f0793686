import { hasInjectionContext, inject, onScopeDispose, ref, watch } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { useEvent } from '@/utils/screen/events'
import { PAGE_KEY, usePage } from '@/utils/screen/page'
import { SignInRequiredError, isAborted, isRefused } from '@/utils/server/errors'
import { markAsBackground } from '@/utils/server/serverCall'
import { token } from '@/utils/server/session'

interface LatestRequest<R> {
  run: (signal: AbortSignal) => Promise<R>
  /** The user did not start this request, so it never opens the sign-in screen. */
  isBackground?: boolean
  onSuccess: (response: R) => void
  /** Returns whether the previous data stays visible, so that only a toast can show the error. */
  onError: (error: unknown) => boolean
}

/**
 * Runs the requests of a screen. A new request aborts the previous one, and so does closing the screen. A failed
 * request is retried when the screen is shown again, the network returns or, if it required a sign-in, the user signs
 * in. `refetchOnShow` is called when the screen is shown again and the last request has not failed, and with
 * `isAfterChange` right after a change on the server, if the data may be older.
 */
export function useLatestRequest(
  state: { loading: boolean; errorMessage: string },
  { retry, refetchOnShow }: { retry: () => unknown; refetchOnShow: (isAfterChange?: boolean) => unknown },
) {
  const isVisible = hasInjectionContext() && inject(PAGE_KEY, undefined) ? usePage().isVisible : ref(true)
  let currentRequest: AbortController | undefined
  let lastFailure: { error: unknown } | undefined
  /**
   * True if the network or the user returned during the current request. The request may have been lost before, so it
   * is retried once if there is no response: phones also cut the requests of apps in the background.
   */
  let canRetryOnce = false
  let requestedAt = 0
  let isOutdated = false

  watch(
    isVisible,
    now => {
      if (!now) return
      if (state.loading) canRetryOnce = true
      else if (lastFailure) retry()
      else refetchOnShow()
    },
    { flush: 'post' },
  )
  useEvent('network-ready', () => {
    if (state.loading) canRetryOnce = true
    else if (lastFailure && isVisible.value) retry()
  })
  useEvent('changeEnded', ({ since, until }) => {
    if (requestedAt < since || requestedAt >= until) return
    isOutdated = true
    if (!state.loading && isVisible.value) refetchOnShow(true)
  })
  watch(token, now => now && lastFailure && lastFailure.error instanceof SignInRequiredError && retry())
  onScopeDispose(() => currentRequest?.abort())

  async function runLatest<R>(
    { run, isBackground, onSuccess, onError }: LatestRequest<R>,
    /** Hides errors. Not for requests that the user has started, even when they are repeated in the background. */
    isSilent = isBackground,
  ) {
    currentRequest?.abort()
    const request = (currentRequest = new AbortController())
    if (isBackground) markAsBackground(request.signal)
    const user = token.value
    lastFailure = undefined
    canRetryOnce = isOutdated = false
    requestedAt = performance.now()
    state.loading = true
    state.errorMessage = ''
    try {
      const response = await run(request.signal)
      if (request !== currentRequest) return
      onSuccess(response)
    } catch (error) {
      if (request.signal.aborted) return
      // aborted because another user has signed in: load the data for them
      if (isAborted(error)) return void (await retry())
      lastFailure = { error }
      const mayBeLost = canRetryOnce && !isRefused(error)
      // if the session has expired, the same data may be available without signing in
      if (mayBeLost || (user && !token.value && error instanceof SignInRequiredError))
        return void (await runLatest({ run, isBackground: true, onSuccess, onError }, isSilent))
      const isDataKept = onError(error)
      // no toast on another page, unless that is the sign-in screen which the error has opened
      const isShown = isVisible.value || error instanceof SignInRequiredError
      if (isDataKept && !isSilent && isShown) showError(error)
    }
    state.loading = false
    if (isOutdated && isVisible.value) refetchOnShow(true)
  }
  return Object.assign(runLatest, {
    /** Whether the last request failed. */
    hasFailed: () => lastFailure !== undefined,
    /** Whether the data may be older than a change on the server. */
    isOutdated: () => isOutdated,
  })
}
