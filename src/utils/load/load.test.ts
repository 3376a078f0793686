import { effectScope, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { openScreen } from '@/test/openScreen'
import { shownToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { goBack, openPage } from '@/utils/screen/pageStack'
import { token } from '@/utils/server/session'
import { useLoad, type LoadOptions } from './load'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'

/** Loads a record with responses given by the test. */
function createRecord(options?: LoadOptions<Dish>) {
  const scope = effectScope()
  const requests: {
    signal: AbortSignal
    answer: (name: string) => Promise<void>
    fail: (error: unknown) => Promise<void>
  }[] = []
  const settle = () => new Promise<void>(resolve => setTimeout(resolve))
  const load = (signal: AbortSignal) =>
    new Promise<{ data: Dish }>((resolve, reject) =>
      requests.push({
        signal,
        answer: name => (resolve({ data: { name, price: 5 } }), settle()),
        fail: error => (reject(error), settle()),
      }),
    )
  return { loaded: scope.run(() => useLoad(load, options))!, requests, close: () => scope.stop() }
}

/** Like `createRecord`, on the Home page. */
const createRecordOnPage = (options?: LoadOptions<Dish>) =>
  openScreen('/pages/index/index', () => createRecord(options)).api

interface Dish {
  name: string
  price: number
}

test('only the latest request counts, and its response does not overwrite local changes', async () => {
  const { loaded, requests, close } = createRecord()
  void loaded.refetch()
  expect(requests[0]!.signal.aborted).toBe(true)
  await requests[1]!.answer('new')
  await requests[0]!.answer('old')
  expect([loaded.data, loaded.state.loading]).toEqual([{ name: 'new', price: 5 }, false])

  void loaded.refetchInBackground()
  loaded.change({ price: 7 })
  await requests[2]!.answer('newer')
  expect(loaded.data).toEqual({ name: 'newer', price: 7 })
  void loaded.refetchInBackground()
  close()
  expect(requests[3]!.signal.aborted).toBe(true)
})

test('errors are part of the state until data is loaded; later they are shown as a toast, or ignored in the background', async () => {
  const { loaded, requests } = createRecord({ initialData: { name: 'as the list said', price: 0 } })
  await requests[0]!.fail(new RefusedError('Busy'))
  expect(loaded).toMatchObject({ data: { price: 0 }, state: { errorMessage: 'Busy', loading: false, isLoaded: false } })
  void loaded.refetch()
  expect(loaded.state.errorMessage).toBe('')
  await requests[1]!.answer('there')
  void loaded.refetchInBackground()
  await requests[2]!.fail(new Error('Silent'))
  expect([loaded.data?.name, shownToast.value]).toEqual(['there', undefined])
  void loaded.refetch()
  await requests[3]!.fail(new Error('Said'))
  expect([loaded.data?.name, loaded.state.errorMessage, shownToast.value?.text]).toEqual(['there', '', 'Said'])
})

test('an error is not shown on another page, except with the sign-in screen that it has opened', async () => {
  shownToast.value = undefined
  const { loaded, requests } = createRecordOnPage()
  await requests[0]!.answer('there')
  void loaded.refetch()
  openPage('/pages/city_list/index')
  await requests[1]!.fail(new Error('Too late'))
  expect(shownToast.value).toBeUndefined()
  void loaded.refetch()
  await requests[2]!.fail(new SignInRequiredError({ message: 'Please sign in' }))
  expect(shownToast.value).toMatchObject({ text: 'Please sign in' })
})

test.each([{}, { clearWhenRefused: true }])(
  'data stays if the server refuses a reload, unless `clearWhenRefused` is set: %o',
  async options => {
    const { loaded, requests } = createRecord(options)
    await requests[0]!.answer('there')
    void loaded.refetchInBackground()
    await requests[1]!.fail(new RefusedError('This request has been taken down'))
    expect([loaded.data?.name, loaded.state.errorMessage]).toEqual(
      options.clearWhenRefused ? [undefined, 'This request has been taken down'] : ['there', ''],
    )
    void loaded.refetch()
    await requests[2]!.answer('back')
    expect([loaded.data?.name, loaded.state.errorMessage]).toEqual(['back', ''])
  },
)

test('if the session has expired, the request is repeated as a guest', async () => {
  token.value = 'old'
  const { loaded, requests } = createRecord()
  await requests[0]!.answer('with a phone number')
  void loaded.refetchInBackground()
  token.value = ''
  await requests[1]!.fail(new SignInRequiredError({}))
  await requests[2]!.answer('without')
  expect([loaded.data?.name, loaded.state.loading]).toEqual(['without', false])
})

test('only failed requests of open screens are retried when the network returns', async () => {
  const { requests, close } = createRecord()
  const other = createRecord()
  await other.requests[0]!.answer('there')
  emitEvent('network-ready')
  await requests[0]!.fail(new Error('Lost before it was back'))
  expect(requests).toHaveLength(2)
  await requests[1]!.fail(new Error('No network'))
  emitEvent('network-ready')
  expect([requests.length, other.requests.length]).toEqual([3, 1])
  await requests[2]!.fail(new Error('No network again'))
  close()
  emitEvent('network-ready')
  expect(requests).toHaveLength(3)
})

test('the error of a request that the user has started is also shown if it is repeated before', async () => {
  const { loaded, requests } = createRecord()
  await requests[0]!.answer('there')
  void loaded.refetch()
  emitEvent('network-ready')
  await requests[1]!.fail(new Error('Lost before it was back'))
  await requests[2]!.fail(new Error('No network'))
  expect(shownToast.value?.text).toBe('No network')
})

test('data that may be older than a change on the server is loaded again, once the current request has ended', async () => {
  const { requests } = createRecord({ refetchOnShow: true })
  emitEvent('changeEnded', { since: 0, until: Infinity })
  expect(requests).toHaveLength(1)
  await requests[0]!.answer('before the change')
  await requests[1]!.answer('after the change')
  // one that was sent later, and one that had ended before
  emitEvent('changeEnded', { since: Infinity, until: Infinity })
  emitEvent('changeEnded', { since: 0, until: 0 })
  expect(requests).toHaveLength(2)
})

test('data on a covered page that may be older than a change is loaded again when the page is shown', async () => {
  const { requests } = createRecordOnPage({ refetchWhenStale: true })
  await requests[0]!.answer('before the change')
  openPage('/pages/city_list/index')
  await nextTick()
  emitEvent('changeEnded', { since: 0, until: Infinity })
  expect(requests).toHaveLength(1)
  goBack()
  await nextTick()
  expect(requests).toHaveLength(2)
})

test('a request that requires a sign-in is retried once the user has signed in', async () => {
  const { loaded, requests } = createRecord()
  await requests[0]!.fail(new SignInRequiredError({ msg: 'Please sign in' }))
  token.value = ''
  await Promise.resolve()
  expect(requests).toHaveLength(1)
  token.value = 'new'
  await Promise.resolve()
  await requests[1]!.answer('there')
  expect(loaded).toMatchObject({ data: { name: 'there' }, state: { errorMessage: '' } })
  token.value = 'newer'
  await Promise.resolve()
  expect(requests).toHaveLength(2)
})
