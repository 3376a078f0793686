import { config } from '@/config/app'
import { WHATSAPP_TEXT } from '@/config/share'
import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { callNumber, openOutside } from '@/platform/opener'
import { showModal, showToast } from '@/utils/screen/dialogs'

const opened = async (opening: Promise<boolean>) => {
  if (!(await opening.catch(() => false))) showToast(t('procurement.notOpened'))
}

export async function openWhatsApp() {
  if (!(await showModal({ title: t('procurement.whatsapp.open'), content: t('procurement.whatsapp.leave'), confirmText: t('procurement.goOn'), cancelText: t('commons.cancel') }))) return
  const number = config.PROCUREMENT_PHONE.replace(/\D/g, '')
  await opened(openOutside(`${WHATSAPP_TEXT}/${number}?text=${encodeURIComponent(t('procurement.greeting'))}`))
}

export async function makePhoneCall() {
  if (await showModal({ title: t('procurement.call'), content: `\u2066${config.PROCUREMENT_PHONE}\u2069`, confirmText: t('procurement.phone.dial'), cancelText: t('commons.cancel') })) await opened(callNumber(config.PROCUREMENT_PHONE))
}

export function sendEmail() {
  const body = t('procurement.email.letter').replaceAll('\n', '\r\n')
  return opened(openOutside(`mailto:${config.PROCUREMENT_EMAIL}?subject=${encodeURIComponent(t('procurement.email.subject'))}&body=${encodeURIComponent(body)}`))
}

export const copyEmail = () =>
  copyText(config.PROCUREMENT_EMAIL).then(
    () => showToast({ text: t('procurement.email.copied'), icon: 'success' }),
    failure => {
      console.warn('[Clipboard] Not copied:', failure)
      showToast({ text: t('commons.copyFailed'), icon: 'fail' })
    },
  )
