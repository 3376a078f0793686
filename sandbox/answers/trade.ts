/*
 * Serves the trade market: purchase requests on one side and supplier offers on the other, each in
 * its own array with the newest publication first. Rows pass through a filter, then paging, then a
 * summary in the caller's language with the caller's own marks. Detail pages add other entries of
 * the same company. Publishing writes to the same arrays, so an entry is listed at once.
 */
import { randomInt } from 'node:crypto'
import { categoryTree } from '../categories'
import { refuse, type Call } from '../protocol'
import { sampleOffers, offerDetail, offerSummary } from '../offers'
import { requestDetail, requestSummary, sampleRequests, type Viewer } from '../requests'
import { publishedOffer, publishedRequest } from '../published'
import { open, pageOf, type Feature } from '../world'

const trade: Feature = world => {
  const requests = sampleRequests()
  const offers = sampleOffers()

  // Marks are keyed by user, type and id, such as `7:PRODUCT:12`.
  const isMarked = ({ uid }: Call, type: string, id: number) => world.marked.has(`${uid}:${type}:${id}`)
  const viewer = ({ uid }: Call): Viewer => {
    if (uid === undefined) return 'guest'
    // A user without a certification gets an empty object and so counts as `user`; `supplier`
    // needs both the role and the approval.
    const { roleName, status } = world.certifications.get(uid) ?? {}
    return roleName === 'SUPPLIER' && status === 'APPROVED' ? 'supplier' : 'user'
  }
  const requestRow = (call: Call) => (request: (typeof requests)[number]) => requestSummary(request, call.language, isMarked(call, 'PURCHASE_ORDER', request.id))
  const offerRow = (call: Call) => (offer: (typeof offers)[number]) => offerSummary(offer, call.language, isMarked(call, 'PRODUCT', offer.id))
  // `show` runs after paging, so rows outside the page are not built.
  const pageWith = <T, R>(rows: T[], show: (row: T) => R, call: Call) => {
    const page = pageOf(rows, call)
    return { ...page, list: page.list.map(show) }
  }
  // The id arrives as text. One that is not a number becomes NaN, which equals nothing, and the
  // result is empty.
  const ofCompany = <T extends { company: { id: number } }>(rows: T[], id: unknown) => rows.filter(({ company }) => company.id === Number(id))

  return {
    'GET trade-leads/list': call => {
      const { type, status } = call.query
      // Status `1` hides closed requests, and other values keep them. A type other than `DEMAND`
      // gives an empty page.
      return pageWith(type === 'DEMAND' ? requests.filter(({ isClosed }) => !isClosed || status !== '1') : [], requestRow(call), call)
    },
    'GET trade-leads/detail': open(call => {
      const request = requests.find(({ id }) => id === Number(call.query.id)) ?? refuse('This request has been taken down')
      // The company's other open requests, without the one on display.
      const others = ofCompany(requests, request.company.id)
        .filter(({ isClosed }) => !isClosed)
        .filter(other => other !== request)
      return requestDetail(request, others, viewer(call), call.language, isMarked(call, 'PURCHASE_ORDER', request.id), isMarked(call, 'BUYER', request.company.id))
    }),
    'GET company/:id/purchases': call => ({ list: ofCompany(requests, call.params.id).map(requestRow(call)) }),

    'GET trade/product/list': call => pageWith(call.query.type === 'SUPPLY' ? offers : [], offerRow(call), call),
    'GET trade/product/detail': open(call => {
      const offer = offers.find(({ id }) => id === Number(call.query.id)) ?? refuse('This product is not offered any more')
      const others = ofCompany(offers, offer.company.id).filter(other => other !== offer)
      return offerDetail(offer, others, call.language, isMarked(call, 'PRODUCT', offer.id), isMarked(call, 'SUPPLIER', offer.company.id))
    }),
    'POST trade-leads/publish': call => {
      if (call.body.type === 'SUPPLY') return void offers.unshift(publishedOffer(world, call))
      // The request must be inserted first, because `requests[0]` below reads the company from it.
      requests.unshift(publishedRequest(world, call))
      return { completeBasic: world.ownCompanies.has(call.uid), status: world.certifications.get(call.uid!)?.status ?? 'UNVERIFIED', merchantId: requests[0]!.company.id }
    },
    'GET trade/product/reserve-id': () => ({ productId: `P${randomInt(1e9)}`, expiresIn: 1800 }),
    'POST trade/product/publish': call => void offers.unshift(publishedOffer(world, call)),
    'GET trade/cate/tree': ({ language }) => categoryTree(language),
    'GET trade/company/:id/product/list': call => pageWith(ofCompany(offers, call.params.id), offerRow(call), call),
  }
}

export default trade
