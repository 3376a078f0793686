import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { getIconData, iconToSVG } from '@iconify/utils'
import type { IconifyJSON } from '@iconify/types'
import type { Plugin } from 'postcss'

/**
 * The icons of Vant's components that the app shows, by their names in the app's own icon set. They replace Vant's icon
 * font (25 KiB).
 */
const DRAWN: Record<string, string> = {
  arrow: 'chevron-right',
  'arrow-left': 'chevron-left',
  'arrow-down': 'chevron-down',
  'arrow-up': 'chevron-up',
  cross: 'x',
  close: 'circle-x',
  clear: 'circle-x',
  success: 'check',
  checked: 'circle-check',
  passed: 'circle-check',
  fail: 'x',
  plus: 'plus',
  minus: 'minus',
  search: 'search',
  star: 'star',
  'star-o': 'star',
  photo: 'image',
  'photo-fail': 'image-off',
  photograph: 'camera',
  'delete-o': 'trash-2',
  delete: 'trash-2',
  'warning-o': 'circle-alert',
  'info-o': 'info',
  'question-o': 'circle-help',
  'play-circle-o': 'circle-play',
  'eye-o': 'eye',
  'closed-eye': 'eye-off',
  'volume-o': 'volume-2',
  'location-o': 'map-pin',
}

const lucide = JSON.parse(
  readFileSync(createRequire(import.meta.url).resolve('@iconify-json/lucide/icons.json'), 'utf8'),
) as IconifyJSON

function mask(name: string, filled: boolean) {
  const icon = getIconData(lucide, name)
  if (!icon) throw new Error(`The icon set has no ${name}`)
  const { attributes, body } = iconToSVG(icon)
  const drawn = filled ? body.replaceAll('fill="none"', 'fill="#000"') : body
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${attributes.viewBox}">${drawn.replaceAll('currentColor', '#000')}</svg>`
  return `url("data:image/svg+xml,${svg.replaceAll('"', "'").replaceAll('#', '%23').replaceAll('<', '%3C').replaceAll('>', '%3E')}")`
}

export const vantIcons: Plugin = {
  postcssPlugin: 'vant-icons',
  Once(root, { Rule, Declaration }) {
    if (!root.source?.input.file?.includes('vant/es/icon/')) return
    root.walkAtRules('font-face', rule => void rule.remove())
    root.walkRules(/\.van-icon-[\w-]+:before/, rule => {
      const name = /\.van-icon-([\w-]+):before/.exec(rule.selector)?.[1] ?? ''
      const drawn = DRAWN[name]
      if (!drawn) return void rule.remove()
      rule.removeAll()
      rule.append(new Declaration({ prop: '--icon', value: mask(drawn, name === 'star') }))
    })
    root.append(
      new Rule({
        selector: '.van-icon::before',
        nodes: Object.entries({
          content: "''",
          width: '1em',
          height: '1em',
          'vertical-align': '-0.125em',
          background: 'currentColor',
          '-webkit-mask': 'var(--icon) center / contain no-repeat',
          mask: 'var(--icon) center / contain no-repeat',
        }).map(([prop, value]) => new Declaration({ prop, value })),
      }),
    )
  },
}
