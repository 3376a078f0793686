import type { HTMLAttributes } from 'vue'

type Passed = Pick<HTMLAttributes, 'role' | 'onPointerdown' | 'onPointerup' | 'onPointercancel' | 'onPointerleave' | 'onContextmenu'>

declare module 'vue' {
  /** What every component takes beside its own props, for its outermost element. */
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProps extends Passed {}
}
