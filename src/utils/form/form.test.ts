import { IDBFactory } from 'fake-indexeddb'
import { createApp, effectScope } from 'vue'
import { beforeEach, describe, expect, test, vi } from 'vitest'

vi.mock('@/platform/images', () => ({ pickImages: vi.fn(async () => [new File(['photo'], 'front.jpg')]) }))

const start = () => ({ name: '', password: '', hours: [{ from: '10:00' }], country: '' })

/** Reloads all modules, as a restart of the app does. */
async function startApp() {
  vi.resetModules()
  const [
    { PAGE_KEY, useDelayedGoBack },
    stack,
    { getInputStore, deleteUserInput },
    { useForm },
    { useSubmit },
    { useUploads },
  ] = await Promise.all([
    import('@/utils/screen/page'),
    import('@/utils/screen/pageStack'),
    import('@/utils/storage/userInput'),
    import('./form'),
    import('./submit'),
    import('./uploads'),
  ])

  /** Opens the review form of a restaurant on a new page. */
  function open(
    rid: number,
    {
      onPhone: persist = false as boolean | ((form: ReturnType<typeof start>) => ReturnType<typeof start>),
      send = async () => {},
      user = '',
    } = {},
  ) {
    stack.openPage('/pages/restaurants/comment_add/index', { rid })
    const page = stack.getTopPage()!
    if (user) page.user = user
    const scope = effectScope()
    const screen = createApp({})
      .provide(PAGE_KEY, page)
      .runWithContext(() =>
        scope.run(() => {
          const photos = useUploads({ max: 3, prepare: async file => file })
          return {
            photos,
            leave: useDelayedGoBack(),
            ...useForm(start, { secretFields: ['password'], pictures: { photos }, persist }),
            ...useSubmit(send),
          }
        }),
      )!
    return { ...screen, page, close: () => scope.stop() }
  }
  const stored = async () =>
    (await getInputStore<{ field: string; value: unknown }>('forms').list()).map(({ field, value }) => [field, value])
  return { open, deleteInput: deleteUserInput, stored }
}

let open: Awaited<ReturnType<typeof startApp>>['open']
let stored: Awaited<ReturnType<typeof startApp>>['stored']
beforeEach(async () => void ({ open, stored } = await startApp()))

const settled = () => new Promise(resolve => setTimeout(resolve, 50))

test('input is restored when the form of the same record opens again, except passwords', async () => {
  const first = open(1)
  expect(first.isDirty.value).toBe(false)
  first.form.password = 'x'
  expect(first.page.dirtyForms.size).toBe(1)
  first.form.name = 'Salt'
  first.form.hours.push({ from: '17:00' })
  await first.photos.pick('album')
  first.close()

  expect(open(2).isDirty.value).toBe(false)
  const again = open(1)
  expect(again.form).toEqual({ name: 'Salt', password: '', hours: [{ from: '10:00' }, { from: '17:00' }], country: '' })
  expect(again.photos.pictures).toMatchObject([{ state: 'ready', src: expect.stringContaining('blob:') }])
  again.reset()
  expect([again.form, again.photos.pictures, again.page.dirtyForms.size]).toEqual([start(), [], 0])
  again.close()
  expect(open(1).isDirty.value).toBe(false)
})

test('prefilled values do not count as user input and never replace it', () => {
  const first = open(1)
  first.fillUntouched({ country: 'MY', name: 'Old name' })
  expect(first.isDirty.value).toBe(false)
  first.form.name = ''
  first.close()

  const again = open(1)
  again.fillUntouched({ country: 'ID', name: 'Old name' })
  expect(again.form).toMatchObject({ country: 'ID', name: '' })
  // as a draft that was saved before the country was chosen
  again.form.country = 'TR'
  again.fillUntouched({ country: undefined, name: '' })
  expect(again.isDirty.value).toBe(true)
  // as after saving a draft
  again.fillUntouched(again.copy())
  expect(again.isDirty.value).toBe(false)
})

test.each([
  ['succeeds', ''],
  ['fails', 'Salt'],
])('leaving a form during a request that %s restores the input "%s"', async (end, name) => {
  let settle = () => {}
  const first = open(1, {
    send: () =>
      new Promise<void>((resolve, reject) => (settle = end === 'fails' ? () => reject('Busy') : resolve)).then(
        () => void first.leave(0),
      ),
  })
  first.form.name = 'Salt'
  void first.submit()
  first.close()
  const again = open(1)
  await settled()
  expect(again.form.name).toBe('')
  settle()
  await settled()
  expect(again.form.name).toBe(name)
})

test('nothing is sent while the page waits to close after a success message', async () => {
  const send = vi.fn(async () => {})
  const { submit, leave } = open(1, { send })
  await submit()
  leave(1500)
  await submit()
  expect(send).toHaveBeenCalledOnce()
})

/** Waits until this number of fields is stored. */
const storedFields = (count: number) => vi.waitFor(async () => expect(await stored()).toHaveLength(count))

test('persisted input and photos are restored after a restart, and deleted once the form is sent', async () => {
  const first = open(1, { onPhone: true })
  first.form.name = 'Salt'
  first.form.country = 'MY'
  first.form.password = 'secret'
  await first.photos.pick('album')
  await storedFields(3)

  ;({ open, stored } = await startApp())
  const second = open(1, { onPhone: true })
  second.form.name = 'Pepper'
  await vi.waitFor(() => expect(second.photos.pictures).toHaveLength(1))
  expect(second.form).toEqual({ ...start(), name: 'Pepper', country: 'MY' })
  expect(await second.photos.snapshot[0]!.file!.text()).toBe('photo')
  second.leave(1500)
  await storedFields(0)
})

test('if the app was closed while a form was being sent, the restored form says that it may have arrived', async () => {
  const first = open(1, { onPhone: true })
  first.form.name = 'Salt'
  const endSending = first.markAsSending()
  await storedFields(2)
  ;({ open, stored } = await startApp())
  const { shownToast } = await import('@/utils/screen/dialogs')
  const second = open(1, { onPhone: true })
  await vi.waitFor(() => expect(second.form.name).toBe('Salt'))
  expect(shownToast.value?.text).toContain('may have arrived')
  await storedFields(1)
  endSending()
  second.reset()
  await storedFields(0)
})

test('a form that is sent after it was closed leaves the stored input of the next one', async () => {
  let respond = () => {}
  const first = open(1, {
    onPhone: true,
    send: () => new Promise<void>(resolve => (respond = resolve)).then(() => first.reset()),
  })
  Object.assign(first.form, { name: 'Salt', country: 'MY' })
  await storedFields(2)
  void first.submit()
  first.close()
  const second = open(1, { onPhone: true })
  second.form.name = 'Pepper'
  await settled()
  respond()
  await storedFields(1)
  expect([second.form.name, await stored()]).toEqual(['Pepper', [['name', 'Pepper']]])
  second.reset()
  await storedFields(0)
})

test('values excluded from persistence are restored only until the app ends', async () => {
  const options = { onPhone: (form: ReturnType<typeof start>) => ({ ...form, country: '' }) }
  const first = open(1, options)
  Object.assign(first.form, { name: 'Salt', country: 'MY' })
  await storedFields(2)
  expect(await stored()).toEqual([
    ['country', ''],
    ['name', 'Salt'],
  ])
  first.close()
  const again = open(1, options)
  expect(again.form.country).toBe('MY')
  again.leave(1500)
  await storedFields(0)
})

describe.each([false, true])('several users on one phone, with a restart between them: %j', isClosed => {
  let deleteInput: Awaited<ReturnType<typeof startApp>>['deleteInput']
  const restart = async () => void ({ open, stored, deleteInput } = await startApp())
  beforeEach(async () => {
    vi.stubGlobal('indexedDB', new IDBFactory())
    await restart()
  })

  /** Waits until this text is stored, or no longer stored. */
  const isStored = (words: string, is = true) =>
    vi.waitFor(async () => expect((await stored()).some(([, value]) => value === words)).toBe(is))

  /** Opens the form, expects the text `found` in it, replaces it with `words` and closes the form. */
  async function visit(user: string, found: string, words = found) {
    const screen = open(1, { user, onPhone: true })
    await vi.waitFor(() => expect(screen.form.name).toBe(found))
    await settled()
    expect(screen.form.name).toBe(found)
    screen.form.name = words
    await isStored(words || found, words !== '')
    screen.close()
    if (isClosed) await restart()
  }

  test('users only find their own input, until it is deleted', async () => {
    await visit('1', '', 'Salt')
    await visit('2', '', 'Pepper')
    await visit('', '', 'Sugar')
    await visit('1', 'Salt')
    await visit('2', 'Pepper', 'Chilli')
    deleteInput('1')
    await visit('1', '', 'Vinegar')
    await visit('2', 'Chilli', '')
  })

  test('a guest’s input is assigned to the user who signs in while the form is open, and to nobody else', async () => {
    await visit('1', '', 'Salt')
    const screen = open(1, { onPhone: true })
    screen.form.name = 'Pepper'
    await isStored('Pepper')
    deleteInput('')
    screen.page.user = '1'
    await isStored('Salt', false)
    screen.close()
    await visit('2', '', 'Sugar')
    await visit('1', 'Pepper')

    await visit('', '', 'Chilli')
    deleteInput('')
    await visit('', '', 'Vinegar')
  })

  test.each([
    ['fails', 'Salt'],
    ['succeeds', ''],
  ])('after signing out during a request that %s, only the same user finds the input "%s"', async (end, found) => {
    let settle = () => {}
    const send = () =>
      new Promise<void>((resolve, reject) => (settle = end === 'fails' ? () => reject('Busy') : resolve)).then(() =>
        screen.reset(),
      )
    const screen = open(1, { user: '1', onPhone: true, send })
    screen.form.name = 'Salt'
    await isStored('Salt')
    void screen.submit()
    screen.close()
    await visit('2', '', 'Pepper')
    settle()
    await isStored('Salt', end === 'fails')
    await visit('2', 'Pepper', 'Sugar')
    await visit('1', found, 'Chilli')
  })
})
