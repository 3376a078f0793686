const answers = (url: string, method: 'HEAD' | 'GET', signal: AbortSignal) =>
  fetch(url, { method, mode: 'no-cors', signal }).then(
    reply => {
      // the frame loads the page by itself
      void reply.body?.cancel()
      return true
    },
    () => false,
  )

/** Whether a web address answers at all: a frame says nothing of its own failures. Some servers refuse the short question, which Android takes for no answer. */
export const isReachable = async (url: string, signal: AbortSignal) => (await answers(url, 'HEAD', signal)) || answers(url, 'GET', signal)
