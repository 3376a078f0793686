import type { AcceptedPlugin, Plugin } from 'postcss'
import rtlcss from 'postcss-rtlcss'
import { vantIcons } from './vantIcons.ts'

/** `rpx`: 750 span the window (see --rpx in the theme for wide windows; exactly 750 always span it). */
const layoutUnits: Plugin = {
  postcssPlugin: 'layout-units',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?[\d.]+)rpx\b/g, (_, length: string) => (length === '750' ? '100vw' : `calc(${length} * var(--rpx))`))
  },
}

/** Vant moves these parts from script, left to right in every language. */
const MOVED_FROM_SCRIPT = /\.van-(swipe|slider|switch|progress|tabs__line|floating-bubble|notice-bar__content)/

const keepScriptedParts: Plugin = {
  postcssPlugin: 'keep-scripted-parts',
  Once(root, { Comment }) {
    root.walkRules(MOVED_FROM_SCRIPT, rule => void rule.before(new Comment({ text: 'rtl:ignore' })))
  },
}

/** Own styles use logical properties and need no mirroring. */
const mirrored = rtlcss()
const mirrorVant: Plugin = {
  postcssPlugin: 'mirror-vant',
  Once(root, helpers) {
    if (root.source?.input.file?.includes('/vant/')) return (mirrored as Plugin).Once?.(root, helpers)
  },
}

/** Vite asks every line where it comes from, and warns of those that were added here. */
const nameSource: Plugin = {
  postcssPlugin: 'name-source',
  Once(root) {
    root.walkDecls(declaration => void (declaration.source ??= root.source))
  },
}

export const cssPlugins: AcceptedPlugin[] = [vantIcons, layoutUnits, keepScriptedParts, mirrorVant, nameSource]
