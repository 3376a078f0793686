import { Capacitor, registerPlugin } from '@capacitor/core'
import { toDataUrl } from './files'
import { shrink } from './shrink'
import { isPhone } from './system'
import { wechat } from './wechat'

export type ShareProvider = 'weixin' | 'qq' | 'sinaweibo' | 'tiktok' | 'douyin'

/** What another app is given to share: a web page with its thumbnail (0), or a picture (2). */
export interface ShareRequest {
  provider: ShareProvider
  /** WeChat only: a chat, or the user's Moments. */
  scene?: 'WXSceneSession' | 'WXSceneTimeline'
  type: 0 | 2
  title?: string
  summary?: string
  href?: string
  imageUrl?: string
}

export interface ShareError {
  code?: string | number
  errCode?: string | number
  errMsg?: string
  message?: string
}

const failed = (errMsg = '', code?: string): Error & ShareError => Object.assign(new Error(errMsg), { code, errMsg })

/** The apps on this phone that shares can be handed to. Only WeChat has a plugin. */
export async function getShareProviders(): Promise<ShareProvider[]> {
  if (!isPhone) return []
  const { CapacitorWechat } = await wechat()
  return (await CapacitorWechat.isInstalled()).installed ? ['weixin'] : []
}

const load = async (picture: string) => (await fetch(picture, { signal: AbortSignal.timeout(8000) })).blob()

/** WeChat cannot read the pictures of the package, and its plugin gives a share up for a picture that does not come. */
const portable = async (picture = '') => (/^$|^(data|file):/.test(picture) ? picture : toDataUrl(await load(picture)))

/** WeChat refuses a link whose thumbnail is larger than 32 KB, or whose texts are longer than this many bytes. */
const MAX_TITLE_BYTES = 512
const MAX_DESCRIPTION_BYTES = 1024

const thumbnailOf = async (picture = '') => (picture ? toDataUrl(await shrink(await load(picture), { width: 200, height: 200, quality: 0.7 })) : picture)

/** @public */
export function cutToBytes(text: string, limit: number) {
  const bytes = new TextEncoder().encode(text)
  if (bytes.length <= limit) return text
  // "…" has three bytes; a character that was cut in the middle reads as \uFFFD
  return `${new TextDecoder().decode(bytes.slice(0, limit - 3)).replace(/\uFFFD+$/, '')}…`
}

/** Hands a share to another app; settles when that app has answered. */
export async function sendToShareApp({ provider, scene, type, title = '', summary = '', href, imageUrl }: ShareRequest) {
  if (!isPhone || provider !== 'weixin') throw failed('not available')
  try {
    // a link goes out without its thumbnail rather than late or not at all
    const [{ CapacitorWechat }, picture] = await Promise.all([wechat(), (type === 2 ? portable : thumbnailOf)(imageUrl).catch(() => undefined)])
    const where = { scene: scene === 'WXSceneTimeline' ? 1 : 0 }
    await CapacitorWechat.share(
      type === 2
        ? { ...where, type: 'image', imageUrl: picture }
        : { ...where, type: 'link', title: cutToBytes(title, MAX_TITLE_BYTES), description: cutToBytes(summary, MAX_DESCRIPTION_BYTES), link: href, thumbUrl: picture },
    )
  } catch (error) {
    const { code, message } = error as { code?: string; message?: string }
    throw failed(message, code)
  }
}

interface SystemShare {
  title: string
  text: string
  /** Some apps take it for themselves and leave the text out. */
  url?: string
  /** Addresses that `shareableFile` gave. */
  files?: string[]
  /** Over the list of apps, on phones that have a place for it. */
  dialogTitle?: string
}

/** The system's own list of apps to share with; settles when the user has chosen. */
export async function openShareSheet(share: SystemShare) {
  const { Share } = await import('@capacitor/share')
  await Share.share(share)
}

/** A picture from the network as a file that the phone's other apps can read. The phone clears it away by itself. */
export async function createShareableFile(picture: string) {
  const reply = await fetch(picture)
  const blob = await reply.blob()
  const [, kind] = /^image\/(\w+)/.exec(blob.type) ?? []
  if (!reply.ok || !kind) throw new Error(`No picture: ${reply.status} ${blob.type}`)
  const { Filesystem, Directory } = await import('@capacitor/filesystem')
  const [, data = ''] = (await toDataUrl(blob)).split(',')
  const { uri } = await Filesystem.writeFile({ path: `share_image_${Date.now()}.${kind}`, data, directory: Directory.Cache })
  return uri
}

interface SharePlugin {
  share(request: { platform: 'TikTok'; title: string; text: string; url: string; image: string; shareType: 0 }): Promise<{ code?: number; success?: boolean; message?: string }>
}

/** A plugin for TikTok that a phone project may add under this name; none comes with the app. */
export const SHARE_PLUGIN = 'TesmiraShare'

const plugin = registerPlugin<SharePlugin>(SHARE_PLUGIN)

export const loadSharePlugin = () => (Capacitor.isPluginAvailable(SHARE_PLUGIN) ? { plugin } : undefined)
