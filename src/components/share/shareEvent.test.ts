import { createApp, effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { emitEvent } from '@/utils/screen/events'
import { PAGE } from '@/utils/screen/page'
import { goBack, openPage, closeAllAndOpen, getTopPage } from '@/utils/screen/pageStack'
import { token } from '@/utils/server/session'
import { useShareEvent } from './shareEvent'

vi.hoisted(() => vi.stubGlobal('document', { visibilityState: 'visible', addEventListener() {}, createElement: () => ({}) }))

/** Opens a screen with a share sheet on top of the others. */
function holdSheet() {
  const show = vi.fn()
  const screen = effectScope()
  createApp({})
    .provide(PAGE, getTopPage()!)
    .runWithContext(() => screen.run(() => useShareEvent(show)))
  return { show, screen }
}

test('"show-share" opens the sheet of the screen on view alone, and only for a record', () => {
  token.value = 'signed in'
  closeAllAndOpen('/pages/user/index')
  const profile = holdSheet()
  openPage('/pages/users/user_invite/index')
  const invitation = holdSheet()

  emitEvent('show-share', { title: 'Join me' })
  expect(invitation.show).toHaveBeenCalledExactlyOnceWith({ title: 'Join me' })
  expect(profile.show).not.toHaveBeenCalled()

  goBack()
  invitation.screen.stop()
  emitEvent('show-share', { title: 'My page' })
  for (const nothing of ['text', null]) emitEvent('show-share', nothing as never)
  expect(profile.show).toHaveBeenCalledExactlyOnceWith({ title: 'My page' })
  expect(invitation.show).toHaveBeenCalledOnce()
})
