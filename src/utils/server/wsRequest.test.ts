import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { WsRequest } from './wsRequest'

/** A fake socket that the test controls. */
class FakeSocket extends EventTarget {
  static all: FakeSocket[] = []
  readyState = 0
  sent: any[] = []
  constructor(readonly url: string) {
    super()
    if (!url) throw new SyntaxError('No address')
    FakeSocket.all.push(this)
  }
  send = (text: string) => void this.sent.push(JSON.parse(text))
  close = () => this.becomes(3, ...(this.readyState === 0 ? ['error', 'close'] : ['close']))
  becomes(state: number, ...events: string[]) {
    this.readyState = state
    events.forEach(event => this.dispatchEvent(new Event(event)))
  }
  open = () => this.becomes(1, 'open')
  receive = (frame: unknown) =>
    this.dispatchEvent(new MessageEvent('message', { data: typeof frame === 'string' ? frame : JSON.stringify(frame) }))
}
const latest = () => FakeSocket.all.at(-1)!
const soon = () => vi.advanceTimersByTimeAsync(0)

let client: WsRequest
beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'log').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  FakeSocket.all = []
  client = new WsRequest()
})
afterEach(() => void vi.useRealTimers())

async function connected() {
  const connection = client.connect({ url: 'wss://server.example/ws' })
  latest().open()
  await connection
  return latest()
}

test('requests share one connection, and responses are matched by their id', async () => {
  const connection = client.connect({ url: 'wss://server.example/ws' })
  const chat = client.sendChat('Salam')
  const image = client.imageAnalyze('photo')
  await soon()
  expect(FakeSocket.all).toHaveLength(1)
  latest().open()
  await connection
  await soon()
  const [first, second] = latest().sent
  expect(first).toMatchObject({ type: 'chat', data: { message: 'Salam', room_id: 'general', type: 'text' } })
  expect(second).toMatchObject({
    type: 'image_analyze',
    data: { image: 'photo', analyze_type: 'halal', quality: 'high' },
  })

  const listener = vi.fn()
  client.onMessage(() => {
    throw new Error('broken listener')
  })
  const removeListener = client.onMessage(listener)
  latest().receive('not JSON')
  latest().receive({ requestId: second.requestId, error: 'Too dark' })
  latest().receive({ requestId: first.requestId, error: '', data: 'Wa alaykum' })
  await expect(image).rejects.toThrow('Too dark')
  expect(await chat).toBe('Wa alaykum')
  removeListener()
  latest().receive({ type: 'notification' })
  expect(listener).toHaveBeenCalledTimes(2)
})

test('requests without a response time out', async () => {
  const socket = await connected()
  const ended = expect(client.send('chat', {}, { timeout: 0 })).rejects.toThrow('Connection timeout, please try again')
  await vi.advanceTimersByTimeAsync(29_999)
  expect(socket.sent).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(1)
  await ended
  socket.receive({ requestId: socket.sent[0].requestId, data: 'late' })
})

test('a lost connection is restored up to five times, unless the app has closed it', async () => {
  ;(await connected()).close()
  for (let attempt = 1; attempt <= 6; attempt++) {
    await vi.advanceTimersByTimeAsync(3000)
    latest().close()
  }
  expect(FakeSocket.all).toHaveLength(6)

  await connected()
  latest().close()
  await vi.advanceTimersByTimeAsync(3000)
  latest().open()
  await soon()
  client.close()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(FakeSocket.all).toHaveLength(8)
  const again = await connected()
  again.close()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(FakeSocket.all).toHaveLength(9)
})

test('connecting can be repeated after an error or a timeout', async () => {
  await expect(client.connect()).rejects.toThrow('Network error, please try again later.')
  const slow = expect(client.connect({ url: 'wss://server.example/ws' })).rejects.toThrow('Network error')
  await vi.advanceTimersByTimeAsync(60_000)
  await slow
  expect((await connected()).readyState).toBe(1)
})

test('no heartbeat is sent while the socket is closed', async () => {
  client.startHeartbeat()
  await vi.advanceTimersByTimeAsync(30_000)
  const socket = await connected()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(socket.sent).toMatchObject([{ type: 'heartbeat', data: { ping: Date.now() } }])
  client.stopHeartbeat()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(socket.sent).toHaveLength(1)
})
