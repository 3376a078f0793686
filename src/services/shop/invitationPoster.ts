import { getUserInviteCode, spreadBanner } from '@/api/invite'
import { t } from '@/locale/translator'
import { inviteLink } from '@/services/account/inviteCode'
import { globalData } from '@/store/globalData'
import { createQrCode } from '@/utils/text/qrCode'
import { fetchImageDataUrl, POSTER_BACKGROUND } from './posterPictures'
import {
  POSTER_MARGIN,
  exportPoster,
  POSTER_CONTENT_WIDTH,
  loadImage,
  drawPosterBackground,
  POSTER_WIDTH,
} from './posters'

const BANNER_HEIGHT = 282
const CODE_SIZE = 420

/** Returns the picture at the top of the poster: from the server, or the app's logo. */
async function fetchBanner(signal?: AbortSignal) {
  try {
    const { data } = await spreadBanner({ page: 1, limit: 1 }, signal)
    if (data[0]?.pic) return await fetchImageDataUrl(data[0].pic, signal)
  } catch (error) {
    console.warn('[Poster] Without a banner:', error)
  }
  return '/static/logo.png'
}

/**
 * Draws a picture with which the user can invite others: it contains their invitation link as a QR code. Returns its
 * object URL.
 */
export async function createInvitationPoster(signal?: AbortSignal) {
  const { data } = await getUserInviteCode(signal)
  if (!data.inviteCode) throw new Error('The user has no invitation code')
  const addresses = await Promise.all([
    POSTER_BACKGROUND,
    fetchBanner(signal),
    createQrCode(inviteLink(data.inviteCode)),
  ])
  const [background, banner, qrCodeImage] = (await Promise.all(addresses.map(loadImage))) as [
    HTMLImageElement,
    HTMLImageElement,
    HTMLImageElement,
  ]
  const context = drawPosterBackground(background)
  const centerX = POSTER_WIDTH / 2
  context.direction = globalData.direction
  context.textAlign = 'center'
  const drawText = (text: string, y: number, weight: number, size: number, colour: string) => {
    context.font = `${weight} ${size}px system-ui, sans-serif`
    // shrink texts that are too wide in some languages
    const scale = Math.min(1, (POSTER_CONTENT_WIDTH - 60) / context.measureText(text).width)
    context.font = `${weight} ${Math.floor(size * scale)}px system-ui, sans-serif`
    context.fillStyle = colour
    context.fillText(text, centerX, y)
  }

  context.save()
  context.clip()
  const scale = Math.min(POSTER_CONTENT_WIDTH / banner.naturalWidth, BANNER_HEIGHT / banner.naturalHeight)
  const [width, height] = [banner.naturalWidth * scale, banner.naturalHeight * scale]
  context.drawImage(banner, centerX - width / 2, POSTER_MARGIN + (BANNER_HEIGHT - height) / 2, width, height)
  context.restore()
  const top = POSTER_MARGIN + BANNER_HEIGHT
  drawText(t('usersSpreadCode.inviteJoin'), top + 90, 700, 50, '#282828')
  drawText(t('usersSpreadCode.posterDesc'), top + 142, 400, 28, '#616875')
  context.drawImage(qrCodeImage, centerX - CODE_SIZE / 2, top + 180, CODE_SIZE, CODE_SIZE)
  drawText(t('invite.copy.code'), top + 660, 400, 28, '#616875')
  drawText(data.inviteCode, top + 720, 700, 48, '#15803d')
  return exportPoster(context)
}
