import { id, number, page, record, text, type Id, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'

const articleSchema = record(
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

const bannerSchema = record({ id, imageInput: text })

const categorySchema = record({ id, name: text })

const withoutAuth = (signal?: AbortSignal) => ({ noAuth: true, signal })

/** Returns the most popular articles. */
export const getArticleHotList = (signal?: AbortSignal) =>
  backend.get('article/hot/list', {}, { schema: page(articleSchema), ...withoutAuth(signal) })
/** Returns the articles for the banner above the list. */
export const getArticleBannerList = (signal?: AbortSignal) =>
  backend.get('article/banner/list', {}, { schema: page(bannerSchema), ...withoutAuth(signal) })
export const getArticleCategoryList = (signal?: AbortSignal) =>
  backend.get('article/category/list', {}, { schema: page(categorySchema), ...withoutAuth(signal) })
export const getArticleList = (categoryId: Id, query: Paging, signal?: AbortSignal) =>
  backend.get(serverPath`article/list/${categoryId}`, query, { schema: page(articleSchema), ...withoutAuth(signal) })
export const getArticleDetails = ({ id }: { id: Id }, signal?: AbortSignal) =>
  backend.get('article/info', { id }, { schema: articleSchema, ...withoutAuth(signal) })
