import { t } from '@/locale/translator'
import { isEmail } from '@/utils/form/authIdentifier'
import type { FormErrors } from '@/utils/form/validation'

export const getInitialValues = () => ({ title: '', contact: '', content: '' })

export function validateForm({ title, contact, content }: ReturnType<typeof getInitialValues>): FormErrors {
  return {
    title: !title.trim() ? t('feedback.titleRequired') : title.trim().length < 4 && t('feedback.titleTooShort'),
    content: !content.trim()
      ? t('feedback.contentRequired')
      : content.trim().length < 10 && t('feedback.contentTooShort'),
    contact: !contact.trim() ? t('feedback.contactRequired') : !isEmail(contact.trim()) && t('feedback.invalidContact'),
  }
}
