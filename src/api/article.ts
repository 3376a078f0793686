import { id, number, page, record, text, type Id, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'

const article = record(
  { id, title: text },
  {
    createTime: text,
    /** URL of the cover picture. */
    imageInput: text,
    author: text,
    /** Number of views. */
    visit: number,
    /** HTML. */
    content: text,
    /** The product presented in the article; 0 for none. */
    productId: id,
  },
)

const banner = record({ id, imageInput: text })

const category = record({ id, name: text })

const open = (signal?: AbortSignal) => ({ noAuth: true, signal })

export const getArticleHotList = (signal?: AbortSignal) => backend.get('article/hot/list', {}, { read: page(article), ...open(signal) })
export const getArticleBannerList = (signal?: AbortSignal) => backend.get('article/banner/list', {}, { read: page(banner), ...open(signal) })
export const getArticleCategoryList = (signal?: AbortSignal) => backend.get('article/category/list', {}, { read: page(category), ...open(signal) })
export const getArticleList = (categoryId: Id, query: Paging, signal?: AbortSignal) =>
  backend.get(serverPath`article/list/${categoryId}`, query, { read: page(article), ...open(signal) })
export const getArticleDetails = ({ id }: { id: Id }, signal?: AbortSignal) => backend.get('article/info', { id }, { read: article, ...open(signal) })
