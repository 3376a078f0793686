import type { RestaurantCategory, Id, NewRestaurant } from '@/api/restaurant'
import { t } from '@/locale/translator'
import type { Choice } from '@/utils/screen/dialogs'
import type { FormErrors } from '@/utils/form/validation'

export interface RestaurantForm extends Omit<NewRestaurant, 'restaurantTypes'> {
  category?: SelectedCategory
  /** The id of the restaurant, once the server has created it and only photos remain to be uploaded. */
  id?: Id
}

export const getInitialValues = (): RestaurantForm => ({
  name: '',
  is24Hours: false,
  businessHours: [{ start: '10:00', end: '22:30' }],
  country: { phoneCode: '86', flagUrl: '/static/flags/cn.png', code: 'CN' },
  phoneNumbers: [],
  address: '',
  latitude: '',
  longitude: '',
  category: undefined,
  id: undefined,
})

export const MAX_TIME_SLOTS = 3
export const MAX_PHONE_NUMBERS = 3

/** All half hours of a day, from "00:00" to "23:30". */
export const HALF_HOUR_TIMES = Array.from(
  { length: 48 },
  (_, index) => `${String(index >> 1).padStart(2, '0')}:${index % 2 ? '30' : '00'}`,
)

export function validateForm(
  { id, name, address, phoneNumbers, is24Hours, businessHours }: RestaurantForm,
  photoCount: number,
) {
  const errors: FormErrors = {}
  // once the restaurant exists, users can give up photos that the server keeps refusing, and add the next restaurant
  if (!photoCount && id === undefined) errors.photos = t('restaurantAdd.validationUploadPhoto')
  if (!name.trim()) errors.name = t('restaurantAdd.inputRestaurantName')
  if (!address.trim()) errors.address = t('restaurantAdd.inputRestaurantAddress')
  phoneNumbers.forEach(({ phone }, index) => {
    if (!phone.trim()) errors[`phone${index}`] = t('restaurantAdd.phoneIncomplete')
  })
  if (is24Hours) return errors
  businessHours.forEach(({ start, end }, index) => {
    if (!start || !end) errors[`hours${index}`] = t('restaurantAdd.timeIncomplete')
    else if (start >= end) errors[`hours${index}`] = t('restaurantAdd.timeInvalidRange')
  })
  return errors
}

/** The category of a restaurant, and its parent category. */
export interface SelectedCategory {
  id: Id
  name: string
  parentName: string
}

/** Converts the category tree to the two columns of the picker. */
export const toPickerOptions = (categories: readonly RestaurantCategory[]): Choice[] =>
  categories.map(({ id, name, child }) => ({
    value: id,
    text: name,
    children: (child ?? []).map(sub => ({ value: sub.id, text: sub.name })),
  }))

/** Returns the category for the ids selected in the picker, or undefined if it does not exist. */
export function findSelectedCategory(
  categories: readonly RestaurantCategory[],
  [parentId, id]: readonly Id[],
): SelectedCategory | undefined {
  const parent = categories.find(category => category.id === parentId)
  const sub = parent?.child?.find(category => category.id === id)
  return sub && { id: sub.id, name: sub.name, parentName: parent!.name }
}
