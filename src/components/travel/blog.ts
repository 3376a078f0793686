import type { Content } from '@/api/content'
import { config } from '@/config/app'
import { toPlainText } from '@/utils/text/plainText'
import { formatDay } from '@/utils/text/time'
import { truncate } from '@/utils/text/words'

/** Maximum length of the summary on a card. */
const SUMMARY = 120
const TAGS = 3

function coverOf(logo: string) {
  if (!logo) return '/static/images/blog-default.jpg'
  return logo.replace(/^iurl:\/\//, `${config.WEB_SITE}/`)
}

function linkOf(link: string) {
  if (!link || link.startsWith('http')) return link
  return `${config.WEB_SITE}${link.startsWith('/') ? '' : '/'}${link}`
}

/** Converts an article or video from the server for display, with defaults for missing fields. */
export function toBlog({ contentId, title = '', summary: told = '', logo = '', link = '', contentType, original = '', attributes, tags, publishTime, createTime }: Content) {
  const summary = toPlainText(told)
  const isTruncated = summary.length > SUMMARY
  return {
    id: contentId,
    title: toPlainText(title),
    summary,
    isTruncated: isTruncated,
    shortSummary: truncate(summary, SUMMARY, SUMMARY, '…'),
    cover: coverOf(logo),
    link: linkOf(link),
    isVideo: contentType === 'video',
    isOriginal: ['Y', '1'].includes(original),
    isHot: attributes.includes('hot'),
    tags: tags.slice(0, TAGS),
    day: formatDay(publishTime ?? createTime),
  }
}
export type Blog = ReturnType<typeof toBlog>
