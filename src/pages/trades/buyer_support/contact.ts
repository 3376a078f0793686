import { config } from '@/config/app'
import { WHATSAPP_SHARE_URL } from '@/config/share'
import { t } from '@/locale/translator'
import { callNumber, openExternally } from '@/platform/opener'
import { copyWithToast } from '@/utils/screen/copy'
import { showModal, showToast } from '@/utils/screen/dialogs'

const showToastIfNotOpened = async (opening: Promise<boolean>) => {
  if (!(await opening.catch(() => false))) showToast(t('procurement.notOpened'))
}

/** Opens a WhatsApp chat with the purchasing team, after the user has confirmed to leave the app. */
export async function openWhatsApp() {
  if (
    !(await showModal({
      title: t('procurement.whatsapp.open'),
      content: t('procurement.whatsapp.leave'),
      confirmText: t('procurement.goOn'),
      cancelText: t('commons.cancel'),
    }))
  )
    return
  const number = config.PROCUREMENT_PHONE.replace(/\D/g, '')
  await showToastIfNotOpened(
    openExternally(`${WHATSAPP_SHARE_URL}/${number}?text=${encodeURIComponent(t('procurement.greeting'))}`),
  )
}

/** Calls the purchasing team after the user has confirmed it. */
export async function makePhoneCall() {
  if (
    await showModal({
      title: t('procurement.call'),
      content: `\u2066${config.PROCUREMENT_PHONE}\u2069`,
      confirmText: t('procurement.phone.dial'),
      cancelText: t('commons.cancel'),
    })
  )
    await showToastIfNotOpened(callNumber(config.PROCUREMENT_PHONE))
}

/** Opens the mail app with a prepared e-mail to the purchasing team. */
export function sendEmail() {
  const body = t('procurement.email.letter').replaceAll('\n', '\r\n')
  return showToastIfNotOpened(
    openExternally(
      `mailto:${config.PROCUREMENT_EMAIL}?subject=${encodeURIComponent(t('procurement.email.subject'))}&body=${encodeURIComponent(body)}`,
    ),
  )
}

export const copyEmail = () => copyWithToast(config.PROCUREMENT_EMAIL, t('procurement.email.copied'))
