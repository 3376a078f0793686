import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'

/** Tells the user that it was published, in the server's words where it has some: a bare "success" is no word for readers. */
export const showPublishedToast = ({ message }: { message?: string }) =>
  showToast({ text: message && !/^(ok|success)$/i.test(message) ? message : t('supplierPub.publishSuccess'), icon: 'success' })
