import { id, list, moment, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** An article or a video of the travel guide. */
const content = record(
  {
    contentId: id,
    tags: list(text),
    /** For example "hot". */
    attributes: list(text),
  },
  {
    title: text,
    summary: text,
    logo: text,
    link: text,
    /** "article" or "video". */
    contentType: text,
    /** "Y" or "1" for content written for this guide. */
    original: text,
    publishTime: moment,
    createTime: moment,
  },
)
export type Content = Read<typeof content>

export const getCmsContentList = (query?: object, signal?: AbortSignal) => backend.get('content/list', query, { read: list(content), noAuth: true, signal })

/** @public */
export const refreshCmsContent = () => backend.post('content/refresh', undefined, { onLostResponse: 'repeatable' })
