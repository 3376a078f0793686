/*
 * Serves three kinds of public pages by path, in English unless `lang` says otherwise. Article
 * marks can make a page misbehave on purpose, and films can be fetched in parts.
 */
import { Hono } from 'hono'
import { renderArticlePage, findArticle } from './guide'
import { getFilm } from './films'
import { renderSupportPage } from './supportPage'

/** Web pages outside the backend: the guide's articles, its films and the customer service. */
export const webSite = new Hono()

webSite.get('/guide/:id', context => {
  const article = findArticle(context.req.param('id'))
  if (!article) return context.notFound()
  // This promise never settles, so the request stays unanswered and the client has to give up by
  // itself.
  if (article.marks.includes('silent')) return new Promise<Response>(() => {})
  // Browsers refuse to show such a page in a frame.
  if (article.marks.includes('unframed')) context.header('x-frame-options', 'DENY')
  return context.html(renderArticlePage(article, context.req.query('lang') ?? 'en'))
})

webSite.get('/support', context => context.html(renderSupportPage(context.req.query('lang') ?? 'en')))

webSite.get('/films/:name', async context => {
  const video = await getFilm(context.req.param('name').replace(/\.webm$/, ''))
  if (!video) return context.notFound()
  // without range requests, video players can neither seek nor restart
  const [isPart, from = '0', to] = /^bytes=(\d+)-(\d*)/.exec(context.req.header('range') ?? '') ?? []
  const start = Number(from)
  // Inclusive, as in the header: for 1000 bytes, "bytes=200-" ends at 999.
  const end = Math.min(Number(to || video.length), video.length - 1)
  return context.body(new Uint8Array(video.subarray(start, end + 1)), isPart ? 206 : 200, {
    'content-type': 'video/webm',
    'accept-ranges': 'bytes',
    'content-range': `bytes ${start}-${end}/${video.length}`,
  })
})
