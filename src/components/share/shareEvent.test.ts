import { createApp, effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { emitEvent } from '@/utils/screen/events'
import { PAGE_KEY } from '@/utils/screen/page'
import { goBack, openPage, closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { token } from '@/utils/server/session'
import { useShareEvent } from './shareEvent'

vi.hoisted(() =>
  vi.stubGlobal('document', { visibilityState: 'visible', addEventListener() {}, createElement: () => ({}) }),
)

/** Adds a share sheet to the visible screen. */
function addShareSheet() {
  const show = vi.fn()
  const screen = effectScope()
  createApp({})
    .provide(PAGE_KEY, getTopPage()!)
    .runWithContext(() => screen.run(() => useShareEvent(show)))
  return { show, screen }
}

test('"show-share" opens only the share sheet of the visible screen, and only if its data is an object', () => {
  token.value = 'signed in'
  closeAllAndOpen('/pages/user/index')
  const profile = addShareSheet()
  openPage('/pages/users/user_invite/index')
  const invitation = addShareSheet()

  emitEvent('show-share', { title: 'Join me' })
  expect(invitation.show).toHaveBeenCalledExactlyOnceWith({ title: 'Join me' })
  expect(profile.show).not.toHaveBeenCalled()

  goBack()
  invitation.screen.stop()
  emitEvent('show-share', { title: 'My page' })
  for (const invalidData of ['text', null]) emitEvent('show-share', invalidData as never)
  expect(profile.show).toHaveBeenCalledExactlyOnceWith({ title: 'My page' })
  expect(invitation.show).toHaveBeenCalledOnce()
})
