import { Capacitor, registerPlugin } from '@capacitor/core'
import { toDataUrl } from './files'
import { isAborted } from './http'
import { shrinkPicture } from './shrink'
import { isNativeApp } from './system'
import { loadWechatPlugin } from './wechat'

export type ShareProvider = 'weixin' | 'qq' | 'sinaweibo' | 'tiktok' | 'douyin'

export interface ShareRequest {
  provider: ShareProvider
  /** WeChat only: share to a chat or to the user's Moments. */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  /** What to share: 0 for a web page with a thumbnail, 2 for a picture. */
  type: 0 | 2
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
}

/** Thrown by `shareWithApp`: WeChat's code and message, or "not available" without a code. */
export interface ShareError {
  code?: string | number
  errCode?: string | number
  errMsg?: string
  message?: string
}

const createShareError = (errMsg = '', code?: string): Error & ShareError =>
  Object.assign(new Error(errMsg), { code, errMsg })

/** Returns the installed apps that can be opened directly for sharing. Only WeChat has a plugin. */
export async function getShareProviders(): Promise<ShareProvider[]> {
  if (!isNativeApp) return []
  const { CapacitorWechat } = await loadWechatPlugin()
  return (await CapacitorWechat.isInstalled()).installed ? ['weixin'] : []
}

const loadPicture = async (picture: string) => (await fetch(picture, { signal: AbortSignal.timeout(8000) })).blob()

/**
 * Converts bundled and remote pictures to data URLs: WeChat cannot read bundled ones, and its plugin cancels the share
 * if a picture does not load.
 */
const toPortableUrl = async (picture = '') =>
  /^$|^(data|file):/.test(picture) ? picture : toDataUrl(await loadPicture(picture))

/** WeChat rejects links with longer texts, or with a thumbnail larger than 32 KB. */
const MAX_TITLE_BYTES = 512
const MAX_DESCRIPTION_BYTES = 1024

const createThumbnail = async (picture = '') =>
  picture
    ? toDataUrl(await shrinkPicture(await loadPicture(picture), { width: 200, height: 200, quality: 0.7 }))
    : picture

/** Shortens a text to a number of bytes in UTF-8. @public */
export function truncateToBytes(text: string, limit: number) {
  const bytes = new TextEncoder().encode(text)
  if (bytes.length <= limit) return text
  // "…" takes three bytes; a character cut in the middle is decoded as \uFFFD
  return `${new TextDecoder().decode(bytes.slice(0, limit - 3)).replace(/\uFFFD+$/, '')}…`
}

let shareCount = 0

/**
 * Shares content in WeChat and resolves when WeChat has responded. Throws for all other apps, which have no plugin, and
 * an abort error if another share has begun. `waitForPicture` can throw if WeChat must no longer open.
 */
export async function shareWithApp(
  { provider, scene, type, title = '', summary = '', href, imageUrl }: ShareRequest,
  waitForPicture = <T>(loading: Promise<T>) => loading,
) {
  if (!isNativeApp || provider !== 'weixin') throw createShareError('not available')
  const share = ++shareCount
  try {
    // a link is shared without its thumbnail if that does not load
    const [{ CapacitorWechat }, picture] = await waitForPicture(
      Promise.all([
        loadWechatPlugin(),
        (type === 2 ? toPortableUrl : createThumbnail)(imageUrl).catch(() => undefined),
      ]),
    )
    const target = { scene: scene === 'WXSceneTimeline' ? 1 : 0 }
    await CapacitorWechat.share(
      type === 2
        ? { ...target, type: 'image', imageUrl: picture }
        : {
            ...target,
            type: 'link',
            title: truncateToBytes(title, MAX_TITLE_BYTES),
            description: truncateToBytes(summary, MAX_DESCRIPTION_BYTES),
            link: href,
            thumbUrl: picture,
          },
    )
  } catch (error) {
    if (isAborted(error)) throw error
    // WeChat often does not respond: its plugin then rejects the share when the next one begins
    if (share !== shareCount) throw new DOMException('Another share has begun', 'AbortError')
    const { code, message } = error as { code?: string; message?: string }
    throw createShareError(message, code)
  }
}

interface SystemShare {
  title: string
  text: string
  /** Some apps use only the URL and ignore the text. */
  url?: string
  /** URLs from `createShareableFile`. */
  files?: string[]
  /** Title above the list of apps, if the phone shows one. */
  dialogTitle?: string
}

/** Opens the system's share sheet. Resolves when the user has chosen an app, and rejects if they cancel. */
export async function openShareSheet(share: SystemShare) {
  const { Share } = await import('@capacitor/share')
  await Share.share(share)
}

/** Downloads a picture to a file that other apps can read. The system deletes it automatically. */
export async function createShareableFile(picture: string) {
  const response = await fetch(picture)
  const blob = await response.blob()
  const [, format] = /^image\/(\w+)/.exec(blob.type) ?? []
  if (!response.ok || !format) throw new Error(`No picture: ${response.status} ${blob.type}`)
  const { Filesystem, Directory } = await import('@capacitor/filesystem')
  const [, data = ''] = (await toDataUrl(blob)).split(',')
  const { uri } = await Filesystem.writeFile({
    path: `share_image_${Date.now()}.${format}`,
    data,
    directory: Directory.Cache,
  })
  return uri
}

interface SharePlugin {
  share(request: {
    platform: 'TikTok'
    title: string
    text: string
    url: string
    image: string
    shareType: 0
  }): Promise<{ code?: number; success?: boolean; message?: string }>
}

/** Name of an optional native TikTok plugin, which is not included in the app. */
export const SHARE_PLUGIN = 'TesmiraShare'

const plugin = registerPlugin<SharePlugin>(SHARE_PLUGIN)

/** Returns the TikTok plugin, or undefined if it is not installed. */
export const loadSharePlugin = () => (Capacitor.isPluginAvailable(SHARE_PLUGIN) ? { plugin } : undefined)
