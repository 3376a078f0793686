import { computed, onScopeDispose, reactive, shallowReactive, watch } from 'vue'
import { t } from '@/locale/translator'
import { createPrefixRange } from '@/platform/recordStore'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { toPageUrl } from '@/utils/screen/pageStack'
import { onInputDeleted } from '@/utils/storage/userInput'
import { storedForms } from './storedForms'
import type { KeptPicture, Uploads } from './uploads'

export interface FormOptions<T, P extends string> {
  /**
   * By default, the page's URL identifies the form. With this id, the URL's query does not count, and a page can have
   * several forms.
   */
  formId?: string | number
  /** Fields for passwords and codes: their input is discarded when the page closes. */
  secretFields?: readonly (keyof T)[]
  /** The pictures that belong to the form, by field name. */
  pictures?: Record<P, Uploads>
  /**
   * Also stores the input on the device, for long forms. A function returns the form without values that must not be
   * stored. By default, the input is stored only while the user takes a photo for the form, because Android may close the
   * app meanwhile; `false` prevents that too.
   */
  persist?: boolean | ((form: T) => T)
}

/** Stored like a field while a form is being sent. */
const SENDING_MARK = '$sending'

/** Values by field name. */
type Values = Record<string, unknown>
type PartialInput<T, P extends string> = Partial<T> & { [K in P]?: readonly (string | KeptPicture)[] }

/** Unsent input of closed forms, by user and form. A promise while a request of the form is still running. */
export const unsentInputs = new Map<string, Values | Promise<Values>>()
onInputDeleted(user => unsentInputs.forEach((_, key) => key.startsWith(`${user} `) && unsentInputs.delete(key)))

/** Returns the input of a form with `persist` that is stored on the device. */
export const loadStoredInput = async (user: string, formName: string): Promise<Values> =>
  Object.fromEntries(
    (await storedForms.list({ keyRange: createPrefixRange(user, formName) })).map(({ field, value }) => [field, value]),
  )

/**
 * Keeps the input of a form when the user leaves, and restores it when the same user opens the same form again. The
 * input is discarded once the form is sent (see `reset` and `useDelayedGoBack`) or, without `persist`, the app ends.
 * The input of a guest is assigned to the user who signs in while the form is open. Values must be plain data, and
 * `getInitialValues` must return every field.
 * @param getSubmission returns the request that is sending the form, if any: its outcome decides whether the input is
 * kept after the form has closed. By default, all running requests of the page do.
 */
export function useForm<T extends object, P extends string = never>(
  getInitialValues: () => T,
  { formId, secretFields = [], pictures, persist }: FormOptions<T, P> = {},
  getSubmission?: () => Promise<unknown> | undefined,
) {
  const { page } = usePage()
  const { user: initialUser } = page
  const getOwner = () => initialUser ?? page.user ?? ''
  const formName = formId === undefined ? toPageUrl(page) : `${page.path}#${formId}`
  const form = reactive(getInitialValues()) as T
  const formValues = form as Values
  const uploads: Record<string, Uploads> = pictures ?? {}
  if (persist !== false)
    Object.entries(uploads).forEach(([field, upload]) =>
      upload.setPhotoPlace(() => ({
        user: getOwner(),
        form: formName,
        field,
        address: toPageUrl(page),
        pictures: upload.snapshot,
        input: persist ? undefined : getUnsentInput(),
      })),
    )
  const fields = [...Object.keys(form), ...Object.keys(uploads)]
  const nonSecretFields = fields.filter(field => !secretFields.includes(field as keyof T))

  const getValue = (field: string) => uploads[field]?.snapshot ?? formValues[field]
  const getValues = (wanted: string[]) => Object.fromEntries(wanted.map(field => [field, getValue(field)]))
  function setValue(field: string, value: unknown) {
    if (uploads[field]) uploads[field].restore((value ?? []) as KeptPicture[])
    else formValues[field] = value
  }
  /**
   * Returns a value as JSON, to detect changes. Pictures are compared by id, because their other values change during
   * the upload.
   */
  const serialize = (field: string, value = getValue(field)) =>
    JSON.stringify(uploads[field] ? (value as KeptPicture[]).map(({ id }) => id) : value)

  /** The last value of each field that was set by the app and not by the user, as JSON. */
  const untouchedValues = shallowReactive(Object.fromEntries(fields.map(field => [field, serialize(field)])))
  const isFieldDirty = (field: string) => serialize(field) !== untouchedValues[field]
  const isDirty = computed(() => fields.some(isFieldDirty))
  watch(isDirty, now => (now ? page.dirtyForms.add(formName) : page.dirtyForms.delete(formName)), { flush: 'sync' })

  /** Whether a field has input to keep. A page that is closing has sent its form. */
  const hasUnsentInput = (field: string) => !page.isClosing && isFieldDirty(field)
  const getUnsentInput = () => getValues(nonSecretFields.filter(hasUnsentInput))

  function restoreInput(input: Values) {
    if (SENDING_MARK in input) {
      // the app was closed while the form was being sent
      showToast({ text: t('request.mayHaveArrived'), duration: 5000 })
      void storedForms.delete([getOwner(), formName, SENDING_MARK])
    }
    for (const field of fields) {
      // stored input may load late and must not overwrite newer input
      if (!(field in input) || isFieldDirty(field)) continue
      setValue(field, input[field])
      // the user had cleared a prefilled field: the empty value still counts as input, so that `fillUntouched` does not
      // fill it again
      if (!isFieldDirty(field)) untouchedValues[field] = ''
    }
  }
  const getInputKey = () => `${getOwner()} ${formName}`
  const unsentInputOfClosedForm = unsentInputs.get(getInputKey())
  const previousInput = unsentInputOfClosedForm ?? (persist ? loadStoredInput(getOwner(), formName) : {})
  unsentInputs.delete(getInputKey())
  /** Settles when the previous input has been loaded and restored. */
  let pendingRestore: Promise<void> | undefined
  if (previousInput instanceof Promise)
    pendingRestore = previousInput.then(restoreInput).finally(() => {
      pendingRestore = undefined
      // the closed form may have been sent meanwhile, but leaves its stored input to this one
      if (persist && unsentInputOfClosedForm) nonSecretFields.forEach(storeField)
    })
  else restoreInput(previousInput)

  const getValueToStore = (field: string) =>
    typeof persist === 'function' && !uploads[field] ? (persist(form) as Values)[field] : getValue(field)
  /** Stores the input of a field on the device, or deletes it if there is none. */
  function storeField(field: string) {
    const key = [getOwner(), formName, field]
    void (hasUnsentInput(field)
      ? storedForms.put(key, { field, value: getValueToStore(field) })
      : storedForms.delete(key))
  }
  /**
   * Returns a text that changes when a field must be stored again. Uncompressed photos are large: they are stored once,
   * and again when all are compressed.
   */
  const getStorageVersion = (field: string) =>
    uploads[field]?.snapshot.some(({ isRaw }) => isRaw) ? serialize(field) : JSON.stringify(getValue(field))
  if (persist) {
    for (const field of nonSecretFields)
      watch(
        () => hasUnsentInput(field) && getStorageVersion(field),
        () => storeField(field),
      )
    watch(getOwner, () => isDirty.value && nonSecretFields.forEach(storeField))
  }

  let isClosed = false
  onScopeDispose(() => {
    isClosed = true
    page.dirtyForms.delete(formName)
    const inputKey = getInputKey()
    const getInputAfterRequests = () => {
      // the same form may be open again by now, or the user's input deleted
      if (persist && unsentInputs.get(inputKey) === unsentInput) nonSecretFields.forEach(storeField)
      return getUnsentInput()
    }
    const pending = [...(getSubmission ? [getSubmission()] : page.runningRequests), pendingRestore].filter(Boolean)
    const unsentInput = pending.length ? Promise.all(pending).then(getInputAfterRequests) : getUnsentInput()
    unsentInputs.set(inputKey, unsentInput)
    if (!(unsentInput instanceof Promise)) return
    for (const upload of Object.values(uploads)) void upload.keepUntilDone(unsentInput)
  })

  return {
    form,
    /** Whether there is input that has not been sent. */
    isDirty,
    /**
     * Set if the same form was closed while it was being sent, and still is. Resolves when that has ended and, unless
     * it was sent, its input is restored.
     */
    earlierSubmission: unsentInputOfClosedForm && pendingRestore,
    /** Fills in values from elsewhere (a saved record, a draft, the location) where the user has entered nothing. */
    fillUntouched(values: PartialInput<T, P>) {
      for (const [field, value] of Object.entries(values)) {
        if (value === undefined || !fields.includes(field)) continue
        const isUserInput = isFieldDirty(field)
        // the uploads of photos that are already in the form must not restart
        if (!isUserInput && serialize(field, value) !== untouchedValues[field]) setValue(field, value)
        untouchedValues[field] = serialize(field, isUserInput ? value : undefined)
      }
    },
    /** Returns all values except secret ones, for a draft. `fillUntouched` restores them. */
    copy: () => getValues(nonSecretFields) as PartialInput<T, P>,
    /** Marks these values as saved elsewhere: only what differs from them still counts as unsent input. */
    markAsSaved(values: PartialInput<T, P>) {
      for (const [field, value] of Object.entries(values)) untouchedValues[field] = serialize(field, value)
    },
    /**
     * With `persist`: remembers that the form is being sent, in case the app is closed meanwhile. Call the returned
     * function when the request has ended.
     */
    markAsSending() {
      if (!persist) return () => {}
      const key = [getOwner(), formName, SENDING_MARK]
      void storedForms.put(key, { field: SENDING_MARK, value: true })
      return () => void storedForms.delete(key)
    },
    /** Restores the initial values after the form was sent or discarded. */
    reset() {
      const initialValues = getInitialValues() as Values
      for (const field of fields) {
        if (isFieldDirty(field)) setValue(field, initialValues[field])
        untouchedValues[field] = serialize(field)
      }
      // the page may close before the watchers run. After that, the same form may be open again and have stored input
      // of its own.
      if (persist && !isClosed) nonSecretFields.forEach(storeField)
    },
    /** Deletes the unsent input of a closed form of this page. */
    deleteInputOf(closedFormId: string) {
      const closedForm = `${page.path}#${closedFormId}`
      unsentInputs.delete(`${getOwner()} ${closedForm}`)
      void storedForms.delete(createPrefixRange(getOwner(), closedForm))
    },
  }
}
