import { effectScope } from 'vue'
import { expect, test } from 'vitest'
import { shownToast } from '@/utils/screen/dialogs'
import { useLoad } from './load'

/** A record whose answers the test gives. */
function recordOf() {
  const scope = effectScope()
  const asked: { signal: AbortSignal; answer: (value: string) => void; fail: (why: unknown) => void }[] = []
  const loaded = scope.run(() => useLoad(signal => new Promise<string>((answer, fail) => asked.push({ signal, answer, fail }))))!
  return { loaded, asked, close: () => scope.stop() }
}
const settle = () => new Promise<void>(resolve => setTimeout(resolve))

test('the newest question wins, and a change by the user outlives a late answer', async () => {
  const { loaded, asked, close } = recordOf()
  void loaded.refresh()
  expect(asked[0]!.signal.aborted).toBe(true)
  asked[1]!.answer('new')
  await settle()
  asked[0]!.answer('old')
  await settle()
  expect([loaded.data, loaded.state.loading]).toEqual(['new', false])

  void loaded.renew()
  loaded.set('edited')
  asked[2]!.answer('as it was')
  await settle()
  expect([loaded.data, loaded.state.loading]).toEqual(['edited', false])
  void loaded.renew()
  close()
  expect(asked[3]!.signal.aborted).toBe(true)
})

test('a failure shows where nothing else does, is said where something stands, and is silent for quiet questions', async () => {
  const { loaded, asked } = recordOf()
  asked[0]!.fail('Busy')
  await settle()
  expect(loaded.state).toMatchObject({ failure: 'Busy', loading: false })
  void loaded.refresh()
  expect(loaded.state.failure).toBe('')
  asked[1]!.answer('there')
  await settle()
  void loaded.renew()
  asked[2]!.fail('Silent')
  await settle()
  expect([loaded.data, shownToast.value]).toEqual(['there', undefined])
  void loaded.refresh()
  asked[3]!.fail('Said')
  await settle()
  expect([loaded.data, loaded.state.failure, shownToast.value?.text]).toEqual(['there', '', 'Said'])
})
