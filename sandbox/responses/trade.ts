/*
 * Serves the buying requests and the product offers of the trade section, as pages, details and
 * lists by company. Both arrays are created once for each world and shared by the handlers;
 * publishing puts a new entry at the front, so it comes first in the lists. Rows are filtered,
 * then cut to a page, and only then translated for the caller together with the caller's marks.
 */
import { randomInt } from 'node:crypto'
import { getTradeCategories } from '../categories'
import { refuse, type Call } from '../protocol'
import { createSampleOffers, toOfferDetail, toOfferRow } from '../offers'
import { toRequestDetail, toRequestRow, createSampleRequests, type Viewer } from '../requests'
import { createPublishedOffer, createPublishedRequest } from '../published'
import { allowGuests, paginate, type Feature } from '../world'

const trade: Feature = world => {
  const requests = createSampleRequests()
  const offers = createSampleOffers()

  // The key has the form that `POST user/action` stores, user:type:id, such as 7:PRODUCT:12. A
  // change to one side has to be made on the other too.
  const isMarked = ({ uid }: Call, type: string, id: number) => world.marked.has(`${uid}:${type}:${id}`)
  const getViewer = ({ uid }: Call): Viewer => {
    if (uid === undefined) return 'guest'
    const { roleName, status } = world.certifications.get(uid) ?? {}
    // Both conditions must hold: a supplier whose certification is not approved counts as an
    // ordinary user.
    return roleName === 'SUPPLIER' && status === 'APPROVED' ? 'supplier' : 'user'
  }
  // The call is fixed first, which leaves a function of one row that can be handed to `map` or
  // `paginateAs`.
  const createRequestMapper = (call: Call) => (request: (typeof requests)[number]) =>
    toRequestRow(request, call.language, isMarked(call, 'PURCHASE_ORDER', request.id))
  const createOfferMapper = (call: Call) => (offer: (typeof offers)[number]) =>
    toOfferRow(offer, call.language, isMarked(call, 'PRODUCT', offer.id))
  // Converts the rows of the requested page alone and keeps the other fields that `paginate`
  // returns.
  const paginateAs = <T, R>(rows: T[], toRow: (row: T) => R, call: Call) => {
    const page = paginate(rows, call)
    return { ...page, list: page.list.map(toRow) }
  }
  // The id is converted because it may come from the path as text.
  const filterByCompany = <T extends { company: { id: number } }>(rows: T[], id: unknown) =>
    rows.filter(({ company }) => company.id === Number(id))

  return {
    'GET trade-leads/list': call => {
      const { type, status } = call.query
      // Closed requests are left out only with status 1. A type other than DEMAND gives an empty
      // page, not a refusal.
      return paginateAs(
        type === 'DEMAND' ? requests.filter(({ isClosed }) => !isClosed || status !== '1') : [],
        createRequestMapper(call),
        call,
      )
    },
    'GET trade-leads/detail': allowGuests(call => {
      const request =
        requests.find(({ id }) => id === Number(call.query.id)) ?? refuse('This request has been taken down')
      // The company's other open requests; the one on display is taken out by identity.
      const others = filterByCompany(requests, request.company.id)
        .filter(({ isClosed }) => !isClosed)
        .filter(other => other !== request)
      return toRequestDetail(
        request,
        others,
        getViewer(call),
        call.language,
        isMarked(call, 'PURCHASE_ORDER', request.id),
        isMarked(call, 'BUYER', request.company.id),
      )
    }),
    'GET company/:id/purchases': call => ({
      list: filterByCompany(requests, call.params.id).map(createRequestMapper(call)),
    }),

    'GET trade/product/list': call =>
      paginateAs(call.query.type === 'SUPPLY' ? offers : [], createOfferMapper(call), call),
    'GET trade/product/detail': allowGuests(call => {
      const offer =
        offers.find(({ id }) => id === Number(call.query.id)) ?? refuse('This product is not offered any more')
      const others = filterByCompany(offers, offer.company.id).filter(other => other !== offer)
      return toOfferDetail(
        offer,
        others,
        call.language,
        isMarked(call, 'PRODUCT', offer.id),
        isMarked(call, 'SUPPLIER', offer.company.id),
      )
    }),
    'POST trade-leads/publish': call => {
      // An offer ends the handler here with an empty answer; everything below is for requests.
      if (call.body.type === 'SUPPLY') return void offers.unshift(createPublishedOffer(world, call))
      requests.unshift(createPublishedRequest(world, call))
      // `requests[0]` is the request that was added just above, so its company is the publisher's.
      return {
        completeBasic: world.ownCompanies.has(call.uid),
        status: world.certifications.get(call.uid!)?.status ?? 'UNVERIFIED',
        merchantId: requests[0]!.company.id,
      }
    },
    'GET trade/product/reserve-id': () => ({ productId: `P${randomInt(1e9)}`, expiresIn: 1800 }),
    'POST trade/product/publish': call => void offers.unshift(createPublishedOffer(world, call)),
    'GET trade/cate/tree': ({ language }) => getTradeCategories(language),
    'GET trade/company/:id/product/list': call =>
      paginateAs(filterByCompany(offers, call.params.id), createOfferMapper(call), call),
  }
}

export default trade
