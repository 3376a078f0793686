const hasResponse = (url: string, method: 'HEAD' | 'GET', signal: AbortSignal) =>
  fetch(url, { method, mode: 'no-cors', signal }).then(
    response => {
      // it only matters that there is a response: the frame loads the page itself
      void response.body?.cancel()
      return true
    },
    () => false,
  )

/**
 * Whether a URL can be reached. Needed because frames do not report errors. Some servers refuse HEAD requests, which
 * Android treats as no response.
 */
export const isReachable = async (url: string, signal: AbortSignal) =>
  (await hasResponse(url, 'HEAD', signal)) || hasResponse(url, 'GET', signal)
