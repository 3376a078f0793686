import type { GuideContent } from '@/api/content'
import { config } from '@/config/app'
import { toPlainText } from '@/utils/text/plainText'
import { formatDay } from '@/utils/text/time'
import { truncate } from '@/utils/text/words'

/** The maximum number of characters of a summary on a card. */
const MAX_SUMMARY_LENGTH = 120
const MAX_TAGS = 3

function getCoverUrl(logo: string) {
  if (!logo) return '/static/images/blog-default.jpg'
  return logo.replace(/^iurl:\/\//, `${config.WEB_SITE}/`)
}

function getLinkUrl(link: string) {
  if (!link || link.startsWith('http')) return link
  return `${config.WEB_SITE}${link.startsWith('/') ? '' : '/'}${link}`
}

/**
 * Converts an article or video from the server into the form in which the travel guide shows it, with defaults for
 * missing fields.
 */
export function toBlog({
  contentId,
  title = '',
  summary: rawSummary = '',
  logo = '',
  link = '',
  contentType,
  original = '',
  attributes,
  tags,
  publishTime,
  createTime,
}: GuideContent) {
  const summary = toPlainText(rawSummary)
  const isTruncated = summary.length > MAX_SUMMARY_LENGTH
  return {
    id: contentId,
    title: toPlainText(title),
    summary,
    isTruncated,
    shortSummary: truncate(summary, MAX_SUMMARY_LENGTH, MAX_SUMMARY_LENGTH, '…'),
    cover: getCoverUrl(logo),
    link: getLinkUrl(link),
    isVideo: contentType === 'video',
    isOriginal: ['Y', '1'].includes(original),
    isHot: attributes.includes('hot'),
    tags: tags.slice(0, MAX_TAGS),
    day: formatDay(publishTime ?? createTime),
  }
}
/** An article or video of the travel guide, ready for display. */
export type Blog = ReturnType<typeof toBlog>
