import type { Company } from './companies'
import type { Offer } from './offers'
import { refuse, type Call } from './protocol'
import type { Request } from './requests'
import type { Texts } from './texts'
import type { World } from './world'

/** User content is the same in all languages. */
const written = (text: unknown): Texts => ({ en: String(text ?? ''), ar: String(text ?? ''), zh: String(text ?? '') })

function ownCompany(world: World, uid: number): Company {
  const { record } = world.person(uid)!
  const own = world.ownCompanies.get(uid) ?? {}
  const { status, roleName } = world.certifications.get(uid) ?? {}
  return {
    id: 200 + uid,
    code: `user${uid}`,
    country: record.phoneCode === '86' ? 'CN' : 'MY',
    kind: own.companyName ? 'WHOLESALER' : 'PERSONAL',
    certLevel: status !== 'APPROVED' ? 'NONE' : roleName === 'INDIVIDUAL' ? 'PERSONAL_VERIFIED' : 'COMPANY_VERIFIED',
    logo: '',
    name: written(own.companyName ?? record.nickname),
    about: written(record.signature),
    categories: [],
    markets: [],
    contact: { uid, name: record.nickname ?? '', title: written(own.contactPosition), avatar: record.avatar ?? '', lang: 'en' },
    phone: own.contactPhone ?? '',
    site: own.companyWebsite?.replace('www.', '') ?? 'tesmira.example',
  }
}

/** Returns the companies of the sample accounts. */
export const ownCompanies = (world: World) => world.people.map(({ record }) => ownCompany(world, record.uid))

/** Rejects local file paths, which only the sender's phone can open. */
export function refuseLocalPictures(form: object) {
  if (
    Object.values(form)
      .flat()
      .some(value => /^(blob|file|data|content|capacitor):/.test(String(value)))
  )
    refuse('A picture has not been uploaded')
}

function check({ body }: Call, needed: string[]) {
  const missing = needed.find(field => !body[field] && body[field] !== 0)
  if (missing) refuse(`Please fill in: ${missing}`)
  refuseLocalPictures(body)
}

let lastId = 9000

/** Creates a purchase request from the app's form. */
export function publishedRequest(world: World, call: Call): Request {
  check(call, ['productName', 'description', 'quantity', 'unit', 'expiryDate', 'aggred'])
  const { productName, description, quantity, unit, customization, certTypes, patentTypes, images, expiryDate } = call.body
  if (!(new Date(expiryDate).getTime() > Date.now())) refuse('The deadline has passed')
  return {
    id: ++lastId,
    // a getter, because the owner's certification can change later
    get company() {
      return ownCompany(world, call.uid!)
    },
    name: written(productName),
    description: written(description),
    quantity: String(quantity),
    unit,
    customization,
    certification: certTypes,
    patent: patentTypes,
    contact: 'open',
    images,
    origins: [],
    time: Date.now(),
    deadline: expiryDate,
    isClosed: false,
  }
}

/** Creates an offer from the app's product forms; the older form uses different names for some fields. */
export function publishedOffer(world: World, call: Call): Offer {
  const { body } = call
  const product = { name: body.productName, minOrder: body.quantity, mainImage: body.images?.[0], sliderImages: body.images, detailImages: body.images, ...body } as typeof body
  check({ ...call, body: product }, ['name', 'minOrder', 'unit', 'mainImage'])
  const prices = product.priceType === 'negotiable' ? [] : [product.minPrice, ...(product.priceType === 'range' ? [product.maxPrice] : [])]
  if (prices.some(price => !/^\d+(\.\d+)?$/.test(price))) refuse('The price is no number')
  return {
    id: ++lastId,
    get company() {
      return { ...ownCompany(world, call.uid!), ...(product.countryCode && { country: product.countryCode }) }
    },
    name: written(product.name),
    notes: [written(product.description)],
    priceType: product.priceType.toUpperCase(),
    currency: product.currencyCode,
    prices,
    minOrder: String(product.minOrder),
    unit: product.unit,
    certification: product.certTypes ?? [],
    patent: product.patentTypes ?? [],
    customization: product.customization,
    image: product.mainImage,
    photos: { slider: product.sliderImages, detail: product.detailImages },
  }
}
