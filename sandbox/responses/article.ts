/*
 * Serves the sample articles to guests as lists, banners, categories and details, turning stored
 * articles into rows or details in the caller's language; it reads no world state.
 */
import { getArticleCategories, toArticleDetail, toArticleRow, sampleArticles } from '../articles'
import { refuse } from '../protocol'
import { allowGuests, paginate, type Feature } from '../world'

const article: Feature = () => ({
  'GET article/hot/list': allowGuests(({ language }) => ({
    list: sampleArticles.filter(({ id }) => id % 3 === 1).map(article => toArticleRow(article, language)),
  })),
  'GET article/banner/list': allowGuests(() => ({
    list: sampleArticles.filter(({ productId }) => !productId).map(({ id, cover }) => ({ id, imageInput: cover })),
  })),
  'GET article/category/list': allowGuests(({ language }) => ({ list: getArticleCategories(language) })),
  'GET article/list/:category': allowGuests(call => {
    // Paging comes first, so just the articles of this page are turned into rows.
    const { list, ...page } = paginate(
      sampleArticles.filter(({ category }) => category === Number(call.params.category)),
      call,
    )
    return { ...page, list: list.map(article => toArticleRow(article, call.language)) }
  }),
  'GET article/info': allowGuests(({ query, language }) => {
    // A missing id becomes NaN, which equals no article's id, so it is refused too.
    const found = sampleArticles.find(({ id }) => id === Number(query.id)) ?? refuse('This article is gone')
    return toArticleDetail(found, language)
  }),
})

export default article
