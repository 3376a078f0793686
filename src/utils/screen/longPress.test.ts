import { effectScope } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { useLongPress } from './longPress'

afterEach(() => void vi.useRealTimers())

test('a long press counts once even if a `contextmenu` event follows, and a right click counts too', () => {
  vi.useFakeTimers()
  const onLongPress = vi.fn()
  const listeners = effectScope().run(() => useLongPress(onLongPress))!
  const press = { clientX: 5, clientY: 5 } as PointerEvent
  const menu = { preventDefault: vi.fn() } as unknown as Event
  listeners.pointerdown(press)
  vi.advanceTimersByTime(1000)
  listeners.contextmenu(menu)
  listeners.pointerup()
  expect(onLongPress).toHaveBeenCalledTimes(1)
  listeners.contextmenu(menu)
  expect(onLongPress).toHaveBeenCalledTimes(2)
})
