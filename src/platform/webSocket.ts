/**
 * Opens a WebSocket. The web view has no way to send headers with it, and no kept plugin offers one: they are
 * left out, never put into the address, where servers log them.
 */
export function openSocket(url: string, _headers: Record<string, string>, timeout: number) {
  const socket = new WebSocket(url)
  // closing before the opening counts as an error of the socket
  const timer = setTimeout(() => socket.close(), timeout)
  const settled = () => clearTimeout(timer)
  socket.addEventListener('open', settled)
  socket.addEventListener('close', settled)
  return socket
}
