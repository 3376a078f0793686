/*
 * Turns the forms that a signed-in user submits into purchase requests and offers of the same
 * types as the sample ones. Both creators first check the form, where `refuse` ends the call by
 * throwing, and then build the object with a company derived from the user's account. They need
 * `call.uid` to be set and take ids from one shared counter.
 */
import type { Company } from './companies'
import type { Offer } from './offers'
import { refuse, type Call } from './protocol'
import type { PurchaseRequest } from './requests'
import type { TranslatedText } from './texts'
import type { World } from './world'

/** Returns a text of a user, which is not translated. */
const toSameText = (text: unknown): TranslatedText => ({
  en: String(text ?? ''),
  ar: String(text ?? ''),
  zh: String(text ?? ''),
})

/**
 * Builds a new object on each call from the account, the company form and the certification.
 * Without a company name, the user is a PERSONAL seller under the nickname. Any certification
 * status but APPROVED gives the level NONE.
 */
function createOwnCompany(world: World, uid: number): Company {
  const { record } = world.person(uid)!
  const formValues = world.ownCompanies.get(uid) ?? {}
  const { status, roleName } = world.certifications.get(uid) ?? {}
  return {
    id: 200 + uid,
    code: `user${uid}`,
    country: record.phoneCode === '86' ? 'CN' : 'MY',
    kind: formValues.companyName ? 'WHOLESALER' : 'PERSONAL',
    certLevel: status !== 'APPROVED' ? 'NONE' : roleName === 'INDIVIDUAL' ? 'PERSONAL_VERIFIED' : 'COMPANY_VERIFIED',
    logo: '',
    name: toSameText(formValues.companyName ?? record.nickname),
    description: toSameText(record.signature),
    categories: [],
    markets: [],
    contact: {
      uid,
      name: record.nickname ?? '',
      title: toSameText(formValues.contactPosition),
      avatar: record.avatar ?? '',
      lang: 'en',
    },
    phone: formValues.contactPhone ?? '',
    site: formValues.companyWebsite?.replace('www.', '') ?? 'tesmira.example',
  }
}

/** Returns the companies of the sample accounts. */
export const getOwnCompanies = (world: World) => world.people.map(({ record }) => createOwnCompany(world, record.uid))

/** Rejects local file paths, which only the sender's phone can open. */
export function refuseLocalPictures(form: object) {
  if (
    Object.values(form)
      .flat()
      .some(value => /^(blob|file|data|content|capacitor):/.test(String(value)))
  )
    refuse('A picture has not been uploaded')
}

function checkForm({ body }: Call, requiredFields: string[]) {
  // Zero counts as filled in, but false does not, so a required checkbox such as `aggred` has to
  // be ticked. Only the first missing field is reported.
  const missing = requiredFields.find(field => !body[field] && body[field] !== 0)
  if (missing) refuse(`Please fill in: ${missing}`)
  refuseLocalPictures(body)
}

let lastId = 9000

/** Creates a purchase request from the app's form. */
export function createPublishedRequest(world: World, call: Call): PurchaseRequest {
  checkForm(call, ['productName', 'description', 'quantity', 'unit', 'expiryDate', 'aggred'])
  const { productName, description, quantity, unit, customization, certTypes, patentTypes, images, expiryDate } =
    call.body
  // The negated comparison also refuses a date that cannot be parsed, because NaN is never greater
  // than the current time.
  if (!(new Date(expiryDate).getTime() > Date.now())) refuse('The deadline has passed')
  return {
    id: ++lastId,
    // a getter, because the owner's certification can change later
    get company() {
      return createOwnCompany(world, call.uid!)
    },
    name: toSameText(productName),
    description: toSameText(description),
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
export function createPublishedOffer(world: World, call: Call): Offer {
  const { body } = call
  // The older names are mapped first and `body` is spread last, so the newer names win if a form
  // has both. An older form with `quantity` 5 and two images gets `minOrder` 5, the first image as
  // main image and both as slider and detail images.
  const product = {
    name: body.productName,
    minOrder: body.quantity,
    mainImage: body.images?.[0],
    sliderImages: body.images,
    detailImages: body.images,
    ...body,
  } as typeof body
  checkForm({ ...call, body: product }, ['name', 'minOrder', 'unit', 'mainImage'])
  const prices =
    product.priceType === 'negotiable'
      ? []
      : [product.minPrice, ...(product.priceType === 'range' ? [product.maxPrice] : [])]
  // A missing price is refused too, because `test` turns undefined into a word. "12.50" passes;
  // "-3" and "1,5" do not.
  if (prices.some(price => !/^\d+(\.\d+)?$/.test(price))) refuse('The price is no number')
  return {
    id: ++lastId,
    // Also a getter, for the same reason as in a purchase request; a country chosen in the form
    // replaces the one of the account.
    get company() {
      return { ...createOwnCompany(world, call.uid!), ...(product.countryCode && { country: product.countryCode }) }
    },
    name: toSameText(product.name),
    notes: [toSameText(product.description)],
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
