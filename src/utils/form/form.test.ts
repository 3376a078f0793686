import { createApp, effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { recordStore } from '@/platform/recordStore'

vi.mock('@/platform/images', () => ({ pickImages: vi.fn(async () => [new File(['photo'], 'front.jpg')]) }))

const start = () => ({ name: '', password: '', hours: [{ from: '10:00' }], country: '' })

/** The app as it starts: nothing of it is in memory. */
async function startApp() {
  vi.resetModules()
  const [{ PAGE, useLeave }, stack, { forgetUser }, { useForm }, { useSubmit }, { useUploads }] = await Promise.all([
    import('@/utils/screen/page'),
    import('@/utils/screen/pageStack'),
    import('@/utils/storage/personal'),
    import('./form'),
    import('./submit'),
    import('./uploads'),
  ])

  /** The review form of a restaurant, as its screen would set it up. */
  function open(rid: number, { onPhone = false, send = async () => {} } = {}) {
    stack.openPage('/pages/restaurants/comment_add/index', { rid })
    const page = stack.topPage()!
    const scope = effectScope()
    const screen = createApp({})
      .provide(PAGE, page)
      .runWithContext(() =>
        scope.run(() => {
          const photos = useUploads({ max: 3, prepare: async file => file })
          return { photos, leave: useLeave(), ...useForm(start, { secret: ['password'], pictures: { photos }, onPhone }), ...useSubmit(send) }
        }),
      )!
    return { ...screen, page, close: () => scope.stop() }
  }
  return { open, forgetUser }
}

let open: Awaited<ReturnType<typeof startApp>>['open']
beforeEach(async () => void ({ open } = await startApp()))

const settled = () => new Promise(resolve => setTimeout(resolve, 50))
/** The phone holds so many fields. */
const stored = (count: number) => vi.waitFor(async () => expect(await recordStore('forms').list()).toHaveLength(count))

test('what was entered comes back to the form of the same record, without the password', async () => {
  const first = open(1)
  expect(first.isFilledIn.value).toBe(false)
  first.form.password = 'x'
  expect(first.page.filledIn.size).toBe(1)
  first.form.name = 'Salt'
  first.form.hours.push({ from: '17:00' })
  await first.photos.pick('album')
  first.close()

  expect(open(2).isFilledIn.value).toBe(false)
  const again = open(1)
  expect(again.form).toEqual({ name: 'Salt', password: '', hours: [{ from: '10:00' }, { from: '17:00' }], country: '' })
  expect(again.photos.pictures).toMatchObject([{ state: 'ready', src: expect.stringContaining('blob:') }])
  again.renew()
  expect([again.form, again.photos.pictures, again.page.filledIn.size]).toEqual([start(), [], 0])
  again.close()
  expect(open(1).isFilledIn.value).toBe(false)
})

test('what the app fills in is no typing, and never takes its place', () => {
  const first = open(1)
  first.fill({ country: 'MY', name: 'Old name' })
  expect(first.isFilledIn.value).toBe(false)
  first.form.name = ''
  first.close()

  const again = open(1)
  again.fill({ country: 'ID', name: 'Old name' })
  expect(again.form).toMatchObject({ country: 'ID', name: '' })
  // saved as a draft
  again.fill(again.copy())
  expect(again.isFilledIn.value).toBe(false)
})

test.each([
  ['succeeds', ''],
  ['fails', 'Salt'],
])('a form that is left while it is sent, which %s, comes back as "%s"', async (end, name) => {
  let settle = () => {}
  const first = open(1, { send: () => new Promise<void>((resolve, reject) => (settle = end === 'fails' ? () => reject('Busy') : resolve)).then(() => void first.leave(0)) })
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

test('after "done, then back" a second tap sends nothing', async () => {
  const send = vi.fn(async () => {})
  const { submit, leave } = open(1, { send })
  await submit()
  leave(1500)
  await submit()
  expect(send).toHaveBeenCalledOnce()
})

test('a long form outlives the app with its photos, until it is sent or another user signs in', async () => {
  const first = open(1, { onPhone: true })
  first.form.name = 'Salt'
  first.form.country = 'MY'
  first.form.password = 'secret'
  await first.photos.pick('album')
  await stored(3)

  ;({ open } = await startApp())
  const second = open(1, { onPhone: true })
  second.form.name = 'Pepper'
  await vi.waitFor(() => expect(second.photos.pictures).toHaveLength(1))
  expect(second.form).toEqual({ ...start(), name: 'Pepper', country: 'MY' })
  expect(await second.photos.kept[0]!.file!.text()).toBe('photo')
  second.leave(1500)
  await stored(0)

  const next = await startApp()
  const third = next.open(1, { onPhone: true })
  third.form.name = 'Salt'
  await stored(1)
  third.close()
  next.forgetUser()
  await stored(0)
  expect(next.open(1).form.name).toBe('')
})
