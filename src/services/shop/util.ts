import Big from 'big.js'
import { t } from '@/locale/translator'
import { compressImage } from '@/utils/form/compressImage'
import { coverWhile, showFailure, showToast, type Toast } from '@/utils/screen/dialogs'
import { failureText } from '@/utils/server/failure'
import { usePage } from '@/utils/screen/page'
import { goBack, openAddress, openPages, topPage, type OpenPage } from '@/utils/screen/pageStack'
import { record, text } from '@/utils/server/read'
import { request, type Envelope } from '@/utils/server/request'
import { choosePictures } from '@/utils/form/uploads'

export interface Tip extends Omit<Toast, 'text' | 'icon'> {
  /** A text, or whatever a call failed with. */
  title: unknown
  icon?: 'success' | 'none'
  /** Called when the toast is on view. */
  success?: () => void
}

const BACK = 3

/** What follows the toast: a function, an address to go on to, or (`tab` 3) so many pages back. */
export type FollowUp = (() => void) | string | { tab?: number; url?: string | number }

/** The follow-up belongs to its page: it ends when the page closes, and moves nothing once another stands on top. */
function tip(page: OpenPage | undefined, { title, icon, success, duration = 1500, mask }: Tip, followUp?: FollowUp) {
  showToast({ text: failureText(title), icon: icon === 'success' ? icon : undefined, duration, mask })
  success?.()
  if (!followUp) return
  setTimeout(() => {
    if (typeof followUp === 'function') return openPages.value.some(({ id }) => id === page?.id) && followUp()
    if (topPage()?.id !== page?.id) return
    const { tab, url } = typeof followUp === 'string' ? { url: followUp } : followUp
    if (tab === BACK) goBack(Number(url) || 1)
    // what the page was for is done: going back should not lead there again
    else if (url) openAddress(String(url), 'replace')
  }, duration)
}

/** `$util.Tips` for answers that come late, when another page may be on top: it knows the page that asked. */
export function useTips() {
  const { page } = usePage()
  return (options: Tip, followUp?: FollowUp) => tip(page, options, followUp)
}

type Amount = number | string | null | undefined

/** Computes on decimal digits; a missing amount counts as none. */
const exactly = (how: 'plus' | 'minus' | 'times') => (a: Amount, b: Amount) => {
  try {
    return new Big(a || 0)[how](b || 0).toNumber()
  } catch {
    return Number.NaN
  }
}

/** Small helpers that the shop's screens share. */
export const $util = {
  Tips: (options: Tip, followUp?: FollowUp) => tip(topPage(), options, followUp),

  SplitArray: <T>(added: readonly T[], list: readonly T[]) => [...list, ...added],

  /** Lets the user choose one picture and uploads it; `done` hears of a success only. */
  async uploadImageOne(
    { url, name, ...fields }: { url: string; name: string; model: string; pid: number },
    done: (reply: Envelope<{ url: string; localPath: string }>) => void,
  ) {
    const [picked] = await choosePictures(1)
    if (!picked) return
    try {
      const picture = await compressImage(picked, { width: 1600, height: 1600 }).catch(() => picked)
      const reply = await coverWhile(request.uploadFile(url, picture, fields, { read: record({ url: text }), fileField: name }), t('commons.uploading'))
      done({ ...reply, data: { ...reply.data, localPath: URL.createObjectURL(picture) } })
    } catch (failure) {
      showFailure(failure)
    }
  },

  /** Draws a goods poster from its background, the product's picture and a QR code; gives the picture's address. */
  async PosterCanvas(images: readonly string[], title: string, price: string | number, before: string | number, done?: (path: string) => void) {
    const { drawPoster } = await import('./posters')
    const path = await drawPoster({ images, title, price: String(price), struck: before ? String(before) : '' })
    done?.(path)
    return path
  },

  /** The same for a bargain, with what is still to be cut beneath the price. */
  async activityCanvas(images: readonly string[], title: string, price: string | number, label: string, note: string, _unused: 0, done?: (path: string) => void) {
    const { drawPoster } = await import('./posters')
    const path = await drawPoster({ images, title, price: String(price), label, note })
    done?.(path)
    return path
  },

  trim: (text: string) => text.trim(),

  /** A name as public lists show it: its first and last letter. */
  formatName(name: string) {
    const letters = [...name.trim()]
    return letters.length > 2 ? `${letters[0]}**${letters.at(-1)}` : `${letters[0] ?? ''}*`
  },

  ArrayRemove: <T, K extends keyof T>(list: readonly T[], field: K, value: T[K]) => list.filter(entry => entry[field] !== value),

  $h: { Add: exactly('plus'), Sub: exactly('minus'), Mul: exactly('times') },
}
