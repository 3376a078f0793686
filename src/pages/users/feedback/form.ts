import { t } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'
import type { FormErrors } from '@/utils/form/validation'

export const freshForm = () => ({ title: '', contact: '', content: '' })

export function faultsOf({ title, contact, content }: ReturnType<typeof freshForm>): FormErrors {
  return {
    title: !title.trim() ? t('feedback.titleRequired') : title.trim().length < 4 && t('feedback.titleTooShort'),
    content: !content.trim() ? t('feedback.contentRequired') : content.trim().length < 10 && t('feedback.contentTooShort'),
    contact: !contact.trim() ? t('feedback.contactRequired') : !isEmail(contact.trim()) && t('feedback.invalidContact'),
  }
}
