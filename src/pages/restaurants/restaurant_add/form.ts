import type { Category, Id, NewRestaurant } from '@/api/restaurant'
import { t } from '@/locale/translator'
import type { Choice } from '@/utils/screen/dialogs'
import type { FormErrors } from '@/utils/form/validation'

export interface RestaurantForm extends Omit<NewRestaurant, 'restaurantTypes'> {
  category?: ChosenCategory
  /** Set once the server has created the restaurant; only photos may still be missing. */
  id?: Id
}

export const freshForm = (): RestaurantForm => ({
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

/** Maximum number of rows for opening hours, and for phone numbers. */
export const MOST_ROWS = 3

/** Every half hour of a day. */
export const TIMES = Array.from({ length: 48 }, (_, index) => `${String(index >> 1).padStart(2, '0')}:${index % 2 ? '30' : '00'}`)

export function faultsOf({ name, address, phoneNumbers, is24Hours, businessHours }: RestaurantForm, photos: number) {
  const faults: FormErrors = {}
  if (!photos) faults.photos = t('restaurantAdd.validationUploadPhoto')
  if (!name.trim()) faults.name = t('restaurantAdd.inputRestaurantName')
  if (!address.trim()) faults.address = t('restaurantAdd.inputRestaurantAddress')
  phoneNumbers.forEach(({ phone }, row) => {
    if (!phone.trim()) faults[`phone${row}`] = t('restaurantAdd.phoneIncomplete')
  })
  if (is24Hours) return faults
  businessHours.forEach(({ start, end }, row) => {
    if (!start || !end) faults[`hours${row}`] = t('restaurantAdd.timeIncomplete')
    else if (start >= end) faults[`hours${row}`] = t('restaurantAdd.timeInvalidRange')
  })
  return faults
}

/** The category of a restaurant, and its parent category. */
export interface ChosenCategory {
  id: Id
  name: string
  parentName: string
}

export const categoryChoices = (tree: readonly Category[]): Choice[] =>
  tree.map(({ id, name, child }) => ({ value: id, text: name, children: (child ?? []).map(sub => ({ value: sub.id, text: sub.name })) }))

export function chosenCategory(tree: readonly Category[], [parentId, id]: readonly Id[]): ChosenCategory | undefined {
  const parent = tree.find(category => category.id === parentId)
  const sub = parent?.child?.find(category => category.id === id)
  return sub && { id: sub.id, name: sub.name, parentName: parent!.name }
}
