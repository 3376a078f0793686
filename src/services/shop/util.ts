import { Tips } from '@/utils/screen/tips'
import { $h } from '@/utils/text/exact'
import { formatName } from '@/utils/text/words'
import { activityCanvas, PosterCanvas } from './posters'
import { uploadImageOne } from './uploadImageOne'

/** Helpers of the shop in one object. Not used by the app, which imports them from their own files. */
export const $util = {
  Tips,
  /** Appends the new rows of a page to a list. */
  SplitArray: <T>(added: readonly T[], list: readonly T[]) => [...list, ...added],
  uploadImageOne,
  PosterCanvas,
  activityCanvas,
  trim: (text: string) => text.trim(),
  formatName,
  ArrayRemove: <T, K extends keyof T>(list: readonly T[], field: K, value: T[K]) =>
    list.filter(entry => entry[field] !== value),
  $h,
}
