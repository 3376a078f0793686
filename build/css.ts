import type { AcceptedPlugin, Plugin } from 'postcss'
import rtlcss from 'postcss-rtlcss'
import { vantIcons } from './vantIcons.ts'

/**
 * Supports the unit `rpx`: 750rpx are the width of the window. Other lengths are limited in wide windows: see `--rpx`
 * in the theme.
 */
const layoutUnits: Plugin = {
  postcssPlugin: 'layout-units',
  Declaration(declaration) {
    if (!declaration.value.includes('rpx')) return
    declaration.value = declaration.value.replace(/(-?[\d.]+)rpx\b/g, (_, length: string) =>
      length === '750' ? '100vw' : `calc(${length} * var(--rpx))`,
    )
  },
}

/**
 * Vant positions these parts with JavaScript, from left to right in all languages, so their styles must not be
 * mirrored.
 */
const MOVED_FROM_SCRIPT = /\.van-(slider|switch|progress|tabs__line|floating-bubble|notice-bar__content)/

const keepScriptedParts: Plugin = {
  postcssPlugin: 'keep-scripted-parts',
  Once(root, { Comment }) {
    root.walkRules(MOVED_FROM_SCRIPT, rule => void rule.before(new Comment({ text: 'rtl:ignore' })))
  },
}

/** Mirrors Vant's styles for right-to-left languages. Our own styles use logical properties instead. */
const mirrored = rtlcss()
const mirrorVant: Plugin = {
  postcssPlugin: 'mirror-vant',
  Once(root, helpers) {
    if (root.source?.input.file?.includes('/vant/')) return (mirrored as Plugin).Once?.(root, helpers)
  },
}

/** Sets the source of declarations that the plugins above have added, because Vite warns if it is missing. */
const nameSource: Plugin = {
  postcssPlugin: 'name-source',
  Once(root) {
    root.walkDecls(declaration => void (declaration.source ??= root.source))
  },
}

export const cssPlugins: AcceptedPlugin[] = [vantIcons, layoutUnits, keepScriptedParts, mirrorVant, nameSource]
