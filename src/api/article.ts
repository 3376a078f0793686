import { id, number, page, record, text, type Id, type Paging } from '@/utils/server/read'
import { request } from '@/utils/server/request'

const article = record(
  { id, title: text },
  {
    createTime: text,
    /** The cover. */
    imageInput: text,
    author: text,
    /** Times that it was read. */
    visit: number,
    /** As HTML. */
    content: text,
    /** The product that it presents; 0 for none. */
    productId: id,
  },
)

const banner = record({ id, imageInput: text })

const category = record({ id, name: text })

const open = (signal?: AbortSignal) => ({ noAuth: true, signal })

export const getArticleHotList = (signal?: AbortSignal) => request.get('article/hot/list', {}, { read: page(article), ...open(signal) })
export const getArticleBannerList = (signal?: AbortSignal) => request.get('article/banner/list', {}, { read: page(banner), ...open(signal) })
export const getArticleCategoryList = (signal?: AbortSignal) => request.get('article/category/list', {}, { read: page(category), ...open(signal) })
export const getArticleList = (categoryId: Id, query: Paging, signal?: AbortSignal) =>
  request.get(`article/list/${encodeURIComponent(categoryId)}`, query, { read: page(article), ...open(signal) })
export const getArticleDetails = ({ id }: { id: Id }, signal?: AbortSignal) => request.get('article/info', { id }, { read: article, ...open(signal) })
