import { ref } from 'vue'
import { LOGIN } from '@/config/pages'
import { storage } from '@/utils/storage/cache'
import { openPage, topPage } from '@/utils/screen/pageStack'

/** The sign-in token; empty when signed out. Only the store changes it. */
export const token = ref('')

export const checkLogin = () => Boolean(storage.getItem('LOGIN_STATUS_TOKEN'))

/** Several calls refused at once open one sign-in screen. */
export function toLogin() {
  if (topPage()?.path !== LOGIN) openPage(LOGIN)
}
