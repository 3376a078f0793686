import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'

/** Shows that something was published, with the server's message unless that is only "ok" or "success". */
export const showPublishedToast = ({ message }: { message?: string }) =>
  showToast({
    text: message && !/^(ok|success)$/i.test(message) ? message : t('supplierPub.publishSuccess'),
    icon: 'success',
  })
