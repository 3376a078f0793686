import { computed, onScopeDispose, reactive, shallowReactive, watch } from 'vue'
import { createPrefixRange } from '@/platform/recordStore'
import { usePage } from '@/utils/screen/page'
import { toPageUrl } from '@/utils/screen/pageStack'
import { onInputDeleted } from '@/utils/storage/userInput'
import { storedForms as disk } from './storedForms'
import type { KeptPicture, Uploads } from './uploads'

export interface FormOptions<T, P extends string> {
  /** Identifies the form if the page's address does not, for example one of several forms on a page. */
  formId?: string | number
  /** Passwords and codes: discarded when the page closes. */
  secretFields?: readonly (keyof T)[]
  /** The pictures that belong to the form. */
  pictures?: Record<P, Uploads>
  /** Also stores the input on the device, for long forms. A function returns the form without values that must not be stored. */
  persist?: boolean | ((form: T) => T)
}

/** Values by field name. */
type Values = Record<string, unknown>
type PartialInput<T, P extends string> = Partial<T> & { [K in P]?: readonly (string | KeptPicture)[] }

/** Input of closed forms, by user and form. A promise while a request of the form is still running. */
const left = new Map<string, Values | Promise<Values>>()
onInputDeleted(user => left.forEach((_, place) => place.startsWith(`${user} `) && left.delete(place)))

const readDisk = async (user: string, form: string): Promise<Values> =>
  Object.fromEntries((await disk.list({ keyRange: createPrefixRange(user, form) })).map(({ field, value }) => [field, value]))

/**
 * Keeps the input of a form when the user leaves, and restores it when the same user opens the same form again. It is
 * discarded once the form is sent (see `reset` and `useDelayedGoBack`) or the app ends. The input of a guest is
 * assigned to the user who signs in while the form is open. Values must be plain data, and `start` must return every
 * field.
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
  /** Pictures are compared by id, because their other values change during the upload. */
  const textOf = (field: string, value = read(field)) => JSON.stringify(uploads[field] ? (value as KeptPicture[]).map(({ id }) => id) : value)

  /** The value of each field that was not entered by the user, as JSON. */
  const given = shallowReactive(Object.fromEntries(fields.map(field => [field, textOf(field)])))
  const isEntered = (field: string) => textOf(field) !== given[field]
  const isDirty = computed(() => fields.some(isEntered))
  watch(isDirty, now => (now ? page.dirtyForms.add(name) : page.dirtyForms.delete(name)), { flush: 'sync' })

  const lasting = fields.filter(field => !secret.includes(field as keyof T))
  const isKept = (field: string) => !page.isClosing && isEntered(field)
  const copy = (wanted: string[]) => Object.fromEntries(wanted.map(field => [field, read(field)]))

  function take(entered: Values) {
    for (const field of fields) {
      // stored input may load late and must not overwrite newer input
      if (!(field in entered) || isEntered(field)) continue
      write(field, entered[field])
      // the user had cleared this field: it counts as entered, so that `fillUntouched` does not fill it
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
  /**
   * Changes when a field must be stored again. Uncompressed photos are large: they are stored once, and again when all
   * are compressed.
   */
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
      // the same form may be open again by now, or the user's input deleted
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
    /** Whether there is input that has not been sent. */
    isDirty,
    /** Fills in values from elsewhere (a saved record, a draft, the location) where the user has entered nothing. */
    fillUntouched(values: PartialInput<T, P>) {
      for (const [field, value] of Object.entries(values)) {
        if (!fields.includes(field)) continue
        const isOwn = isEntered(field)
        // the uploads of photos that are already in the form must not restart
        if (!isOwn && textOf(field, value) !== given[field]) write(field, value)
        given[field] = textOf(field, isOwn ? value : undefined)
      }
    },
    /** Returns all values except secret ones, for a draft. `fillUntouched` restores them. */
    copy: () => copy(lasting) as PartialInput<T, P>,
    /** Restores the initial values after the form was sent or discarded. */
    reset() {
      const fresh = start() as Values
      for (const field of fields) {
        if (isEntered(field)) write(field, fresh[field])
        given[field] = textOf(field)
      }
      // the page may close before the watchers run
      if (onPhone) lasting.forEach(store)
    },
  }
}
