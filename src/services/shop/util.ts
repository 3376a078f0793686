import { Tips } from '@/utils/screen/tips'
import { $h } from '@/utils/text/exact'
import { formatName } from '@/utils/text/words'
import { activityCanvas, PosterCanvas } from './posters'
import { uploadImageOne } from './uploadImageOne'

/** Collects the shop's helpers under their established names. Pages import them from their own modules. */
export const $util = {
  Tips,
  SplitArray: <T>(added: readonly T[], list: readonly T[]) => [...list, ...added],
  uploadImageOne,
  PosterCanvas,
  activityCanvas,
  trim: (text: string) => text.trim(),
  formatName,
  ArrayRemove: <T, K extends keyof T>(list: readonly T[], field: K, value: T[K]) => list.filter(entry => entry[field] !== value),
  $h,
}
