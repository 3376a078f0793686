/*
 * Answers requests for articles from a fixed list of samples, also for guests, and keeps no state.
 * Rows and details are built per request because their texts depend on the language.
 */
import { articleCategories, articleDetail, articleRow, sampleArticles } from '../articles'
import { refuse } from '../protocol'
import { open, pageOf, type Feature } from '../world'

const article: Feature = () => ({
  'GET article/hot/list': open(({ language }) => ({ list: sampleArticles.filter(({ id }) => id % 3 === 1).map(one => articleRow(one, language)) })),
  'GET article/banner/list': open(() => ({ list: sampleArticles.filter(({ productId }) => !productId).map(({ id, cover }) => ({ id, imageInput: cover })) })),
  'GET article/category/list': open(({ language }) => ({ list: articleCategories(language) })),
  'GET article/list/:category': open(call => {
    // The page is cut first, so only its own rows are translated; the remaining paging fields are
    // passed on unchanged.
    const { list, ...page } = pageOf(
      sampleArticles.filter(({ category }) => category === Number(call.params.category)),
      call,
    )
    return { ...page, list: list.map(one => articleRow(one, call.language)) }
  }),
  'GET article/info': open(({ query, language }) => {
    // The id arrives as text and is compared as a number.
    const found = sampleArticles.find(({ id }) => id === Number(query.id)) ?? refuse('This article is gone')
    return articleDetail(found, language)
  }),
})

export default article
