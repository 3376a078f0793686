import { computed, onScopeDispose, reactive, shallowReactive, watch } from 'vue'
import { startingWith } from '@/platform/recordStore'
import { usePage } from '@/utils/screen/page'
import { addressOf } from '@/utils/screen/pageStack'
import { forgetWithUser } from '@/utils/storage/personal'
import { keptForms as disk } from './keptForms'
import type { KeptPicture, Uploads } from './uploads'

interface FormOptions<T, P extends string> {
  /** What the form is about, where the query of its page does not tell: one of several forms on a page. */
  of?: string | number
  /** Passwords and codes: they end with the page. */
  secret?: readonly (keyof T)[]
  /** The pictures that belong to the form. */
  pictures?: Record<P, Uploads>
  /** What was entered outlives the app as well: for long forms. */
  onPhone?: boolean
}

/** By the name of the field. */
type Values = Record<string, unknown>

/** What was entered into forms that are closed, by user and form; of one that is still being sent, it is known at the end. */
const left = new Map<string, Values | Promise<Values>>()
forgetWithUser(() => left.clear())

const readDisk = async (form: string): Promise<Values> => Object.fromEntries((await disk.list({ within: startingWith(form) })).map(({ field, value }) => [field, value]))

/**
 * The record that a form fills in. What the user enters is kept when they leave, and is there again when the same form
 * is opened for the same record: until it was sent (which `renew` and `useLeave` tell), another user signs in or the
 * app ends. Values are plain data, and every field stands in `start`.
 */
export function useForm<T extends object, P extends string = never>(start: () => T, { of, secret = [], pictures, onPhone }: FormOptions<T, P> = {}) {
  const { page } = usePage()
  const name = of === undefined ? addressOf(page) : `${page.path}#${of}`
  const form = reactive(start()) as T
  const record = form as Values
  const uploads: Record<string, Uploads> = pictures ?? {}
  if (onPhone) Object.entries(uploads).forEach(([field, each]) => each.keepAt({ form: name, field, address: addressOf(page) }))
  const fields = [...Object.keys(form), ...Object.keys(uploads)]

  const read = (field: string) => uploads[field]?.kept ?? record[field]
  function write(field: string, value: unknown) {
    if (uploads[field]) uploads[field].restore((value ?? []) as KeptPicture[])
    else record[field] = value
  }
  /** A picture stays the same while it goes up. */
  const textOf = (field: string, value = read(field)) => JSON.stringify(uploads[field] ? (value as KeptPicture[]).map(({ id }) => id) : value)

  /** What stands in each field without the user, as text. */
  const given = shallowReactive(Object.fromEntries(fields.map(field => [field, textOf(field)])))
  const isEntered = (field: string) => textOf(field) !== given[field]
  const isFilledIn = computed(() => fields.some(isEntered))
  watch(isFilledIn, now => (now ? page.filledIn.add(name) : page.filledIn.delete(name)), { flush: 'sync' })

  const lasting = fields.filter(field => !secret.includes(field as keyof T))
  const isKept = (field: string) => !page.isDone && isEntered(field)
  const copy = (wanted: string[]) => Object.fromEntries(wanted.map(field => [field, read(field)]))

  function take(entered: Values) {
    for (const field of fields) {
      // it may come late: what is entered already stays
      if (!(field in entered) || isEntered(field)) continue
      write(field, entered[field])
      // the user had emptied what is filled in later
      if (!isEntered(field)) given[field] = ''
    }
  }
  /** Where the sign-in ends, it waits for the same user; what somebody enters before they sign in is theirs. */
  const place = (user = '') => `${user} ${name}`
  const known = [place(page.user), place()].find(one => left.has(one)) ?? ''
  const before = left.get(known) ?? (onPhone ? readDisk(name) : {})
  left.delete(known)
  let coming: Promise<void> | undefined
  if (before instanceof Promise) coming = before.then(take).finally(() => (coming = undefined))
  else take(before)

  const store = (field: string) => void (isKept(field) ? disk.put([name, field], { field, value: read(field) }) : disk.delete([name, field]))
  /** Changes when a field has to be stored again. Photos as the album gave them are large: they are written once, until all are small. */
  const versionOf = (field: string) => (uploads[field]?.kept.some(({ isRaw }) => isRaw) ? textOf(field) : JSON.stringify(read(field)))
  if (onPhone)
    for (const field of lasting)
      watch(
        () => isKept(field) && versionOf(field),
        () => store(field),
      )

  onScopeDispose(() => {
    page.filledIn.delete(name)
    const mine = place(page.user)
    const rest = () => {
      // by then another user may be there, or the same form open again
      if (onPhone && left.get(mine) === values) lasting.forEach(store)
      return copy(lasting.filter(isKept))
    }
    const pending = [...page.sending, ...(coming ? [coming] : [])]
    const values = pending.length ? Promise.all(pending).then(rest) : copy(lasting.filter(isKept))
    left.set(mine, values)
    if (!(values instanceof Promise)) return
    for (const each of Object.values(uploads)) void each.keepFor(values)
  })

  return {
    form,
    /** The user has entered something that is not sent. */
    isFilledIn,
    /** What the app knows by itself (the saved record, a draft, the position) stands where the user has entered nothing. */
    fill(values: Partial<T> & { [K in P]?: readonly (string | KeptPicture)[] }) {
      for (const [field, value] of Object.entries(values)) {
        if (!fields.includes(field)) continue
        const isOwn = isEntered(field)
        // photos that are there already go on their way undisturbed
        if (!isOwn && textOf(field, value) !== given[field]) write(field, value)
        given[field] = textOf(field, isOwn ? value : undefined)
      }
    },
    /** All of it as it stands, for a draft: `fill` takes it back. */
    copy: () => copy(lasting),
    /** The form begins anew: it has been sent, or given up. */
    renew() {
      const fresh = start() as Values
      for (const field of fields) {
        if (isEntered(field)) write(field, fresh[field])
        given[field] = textOf(field)
      }
      // the page may close in this very moment
      if (onPhone) lasting.forEach(store)
    },
  }
}
