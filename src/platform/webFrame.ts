/** Whether a web address answers at all. A frame says nothing of its own failures. */
export const isReachable = (url: string, signal: AbortSignal) =>
  fetch(url, { method: 'HEAD', mode: 'no-cors', signal }).then(
    () => true,
    () => false,
  )
