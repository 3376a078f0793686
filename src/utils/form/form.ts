import { computed, onScopeDispose, reactive, shallowReactive, watch } from 'vue'
import { createPrefixRange } from '@/platform/recordStore'
import { usePage } from '@/utils/screen/page'
import { toPageUrl } from '@/utils/screen/pageStack'
import { onInputDeleted } from '@/utils/storage/userInput'
import { storedForms as disk } from './storedForms'
import type { KeptPicture, Uploads } from './uploads'

interface FormOptions<T, P extends string> {
  /** What the form is about, where the query of its page does not tell: one of several forms on a page. */
  formId?: string | number
  /** Passwords and codes: they end with the page. */
  secretFields?: readonly (keyof T)[]
  /** The pictures that belong to the form. */
  pictures?: Record<P, Uploads>
  /** What was entered outlives the app as well: for long forms. A function leaves out what must not be stored. */
  persist?: boolean | ((form: T) => T)
}

/** By the name of the field. */
type Values = Record<string, unknown>

/** What was entered into forms that are closed, by user and form; of one that is still being sent, it is known at the end. */
const left = new Map<string, Values | Promise<Values>>()
onInputDeleted(user => left.forEach((_, place) => place.startsWith(`${user} `) && left.delete(place)))

const readDisk = async (user: string, form: string): Promise<Values> =>
  Object.fromEntries((await disk.list({ keyRange: createPrefixRange(user, form) })).map(({ field, value }) => [field, value]))

/**
 * The record that a form fills in. What the user enters is kept when they leave, and is there again when the same user
 * opens the same form for the same record: until it was sent (which `renew` and `useLeave` tell) or the app ends. What a
 * guest enters goes to whoever signs in while the form is open. Values are plain data, and every field stands in `start`.
 */
export function useForm<T extends object, P extends string = never>(start: () => T, { formId: of, secretFields: secret = [], pictures, persist: onPhone }: FormOptions<T, P> = {}) {
  const { page } = usePage()
  const { user } = page
  const owner = () => user ?? page.user ?? ''
  const name = of === undefined ? toPageUrl(page) : `${page.path}#${of}`
  const form = reactive(start()) as T
  const record = form as Values
  const uploads: Record<string, Uploads> = pictures ?? {}
  if (onPhone) Object.entries(uploads).forEach(([field, each]) => each.setPhotoPlace({ user: owner(), form: name, field, address: toPageUrl(page) }))
  const fields = [...Object.keys(form), ...Object.keys(uploads)]

  const read = (field: string) => uploads[field]?.snapshot ?? record[field]
  function write(field: string, value: unknown) {
    if (uploads[field]) uploads[field].restore((value ?? []) as KeptPicture[])
    else record[field] = value
  }
  /** A picture stays the same while it goes up. */
  const textOf = (field: string, value = read(field)) => JSON.stringify(uploads[field] ? (value as KeptPicture[]).map(({ id }) => id) : value)

  /** What stands in each field without the user, as text. */
  const given = shallowReactive(Object.fromEntries(fields.map(field => [field, textOf(field)])))
  const isEntered = (field: string) => textOf(field) !== given[field]
  const isDirty = computed(() => fields.some(isEntered))
  watch(isDirty, now => (now ? page.dirtyForms.add(name) : page.dirtyForms.delete(name)), { flush: 'sync' })

  const lasting = fields.filter(field => !secret.includes(field as keyof T))
  const isKept = (field: string) => !page.isClosing && isEntered(field)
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
  const place = () => `${owner()} ${name}`
  const before = left.get(place()) ?? (onPhone ? readDisk(owner(), name) : {})
  left.delete(place())
  let coming: Promise<void> | undefined
  if (before instanceof Promise) coming = before.then(take).finally(() => (coming = undefined))
  else take(before)

  const storedValue = (field: string) => (typeof onPhone === 'function' && !uploads[field] ? (onPhone(form) as Values)[field] : read(field))
  const store = (field: string) => void (isKept(field) ? disk.put([owner(), name, field], { field, value: storedValue(field) }) : disk.delete([owner(), name, field]))
  /** Changes when a field has to be stored again. Photos as the album gave them are large: they are written once, until all are small. */
  const versionOf = (field: string) => (uploads[field]?.snapshot.some(({ isRaw }) => isRaw) ? textOf(field) : JSON.stringify(read(field)))
  if (onPhone) {
    for (const field of lasting)
      watch(
        () => isKept(field) && versionOf(field),
        () => store(field),
      )
    watch(owner, () => isDirty.value && lasting.forEach(store))
  }

  onScopeDispose(() => {
    page.dirtyForms.delete(name)
    const mine = place()
    const rest = () => {
      // by then the same form may be open again, or its user's input deleted
      if (onPhone && left.get(mine) === values) lasting.forEach(store)
      return copy(lasting.filter(isKept))
    }
    const pending = [...page.sending, ...(coming ? [coming] : [])]
    const values = pending.length ? Promise.all(pending).then(rest) : copy(lasting.filter(isKept))
    left.set(mine, values)
    if (!(values instanceof Promise)) return
    for (const each of Object.values(uploads)) void each.keepUntilDone(values)
  })

  return {
    form,
    /** The user has entered something that is not sent. */
    isDirty: isDirty,
    /** What the app knows by itself (the saved record, a draft, the position) stands where the user has entered nothing. */
    fillUntouched(values: Partial<T> & { [K in P]?: readonly (string | KeptPicture)[] }) {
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
    reset() {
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
