import { id, list, rawTime, record, text, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** An article or a video of the travel guide. */
const contentSchema = record(
  {
    contentId: id,
    tags: list(text),
    /** Markers of the article or video. The app shows only "hot", as a badge. */
    attributes: list(text),
  },
  {
    title: text,
    summary: text,
    logo: text,
    link: text,
    /** "article" or "video". */
    contentType: text,
    /** "Y" or "1" shows the badge "Original". */
    original: text,
    publishTime: rawTime,
    createTime: rawTime,
  },
)
export type GuideContent = Infer<typeof contentSchema>

/** Returns the articles and videos of the travel guide. */
export const getCmsContentList = (query?: object, signal?: AbortSignal) =>
  backend.get('content/list', query, { schema: list(contentSchema), noAuth: true, signal })

/** Asks the server to update the articles and videos of the travel guide. @public */
export const refreshCmsContent = () => backend.post('content/refresh', undefined, { onLostResponse: 'repeatable' })
