import { TIKTOK_URL } from '@/config/share'
import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { isAppInstalled, openExternally } from '@/platform/opener'
import { loadSharePlugin, shareWithApp, SHARE_PLUGIN, getShareProviders } from '@/platform/share'
import { showToast } from '@/utils/screen/dialogs'
import { wait } from '@/utils/screen/wait'
import { fallbackToCopy, joinParagraphs } from './clipboard'
import { DEFAULT_SHARE_IMAGE, addShareDefaults, type ShareData } from './shareData'
import { logShareEvent, getShareErrorMessage } from './shareLog'

/** URL schemes of TikTok and Douyin, its Chinese version. */
const TIKTOK_SCHEMES = ['tiktok', 'snssdk1233', 'douyin']

async function shareWithShareService(data: ShareData) {
  const providers = await getShareProviders()
  const provider = (['tiktok', 'douyin'] as const).find(name => providers.includes(name))
  if (!provider) throw new Error('No provider')
  const { title, content, url, image } = addShareDefaults(data)
  try {
    await shareWithApp({
      provider,
      type: 0,
      title,
      summary: content,
      href: url,
      imageUrl: image || DEFAULT_SHARE_IMAGE,
    })
    logShareEvent(data, provider, 'native', 'success')
  } catch (error) {
    logShareEvent(data, provider, 'native', 'error', getShareErrorMessage(error))
    throw error
  }
}

async function shareWithSharePlugin(data: ShareData) {
  const loaded = loadSharePlugin()
  if (!loaded) throw new Error('No plugin')
  const { title, content, url, image } = addShareDefaults(data)
  const { code, success, message } = await loaded.plugin.share({
    platform: 'TikTok',
    title,
    text: content,
    url,
    image: image || DEFAULT_SHARE_IMAGE,
    shareType: 0,
  })
  const isShared = code === 200 || success === true
  logShareEvent(data, 'tiktok', SHARE_PLUGIN, isShared ? 'success' : 'error', isShared ? '' : message)
  if (!isShared) throw new Error(message)
}

async function checkTikTokAppInstalled() {
  for (const scheme of TIKTOK_SCHEMES) if (await isAppInstalled(scheme)) return true
  return false
}

async function openTikTokApp() {
  if (await checkTikTokAppInstalled()) {
    await wait(500)
    for (const scheme of TIKTOK_SCHEMES)
      if (
        await openExternally(
          `${scheme}://`,
          TIKTOK_SCHEMES.map(name => `${name}:`),
        )
      )
        return
    console.warn('[ShareComponent] 无法打开TikTok/抖音应用')
  }
  await openExternally(TIKTOK_URL)
}

async function copyTextAndOpenTikTok(data: ShareData) {
  try {
    await copyText(joinParagraphs(data.title, data.content, data.url))
    showToast({ text: t('sharecommon.tiktokShareHint'), icon: 'success', duration: 3000 })
    await openTikTokApp()
  } catch (error) {
    console.warn('[ShareComponent] TikTok cannot be reached:', error)
    await fallbackToCopy(data)
  }
}

/**
 * Tries two ways to share with the app. If both fail, copies the text, opens TikTok and returns false: the user must
 * paste the text.
 */
export async function shareToTikTok(data: ShareData) {
  for (const share of [shareWithShareService, shareWithSharePlugin]) {
    try {
      await share(data)
      return true
    } catch (error) {
      console.warn('[ShareComponent] TikTok failed, trying another way:', getShareErrorMessage(error))
    }
  }
  await copyTextAndOpenTikTok(data)
  return false
}
