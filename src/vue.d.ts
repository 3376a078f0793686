import type { HTMLAttributes } from 'vue'

type RootElementAttributes = Pick<
  HTMLAttributes,
  'role' | 'onPointerdown' | 'onPointerup' | 'onPointercancel' | 'onPointerleave' | 'onContextmenu'
>

declare module 'vue' {
  /** Attributes and listeners that templates may set on every component: Vue adds them to its root element. */
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProps extends RootElementAttributes {}
}
