/**
 * Opens a WebSocket. Web views cannot send headers with it, so they are left out. They are not added to the URL,
 * because servers log URLs.
 */
export function openSocket(url: string, _headers: Record<string, string>, timeout: number) {
  const socket = new WebSocket(url)
  // closing before the connection is open emits an error event
  const timer = setTimeout(() => socket.close(), timeout)
  const clearTimer = () => clearTimeout(timer)
  socket.addEventListener('open', clearTimer)
  socket.addEventListener('close', clearTimer)
  return socket
}
