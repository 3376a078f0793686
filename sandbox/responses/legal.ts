/*
 * Serves legal texts as HTML and records who signed which agreement. The documents are constants
 * made of sections; toHtml renders them when they are requested. Signatures are dates in memory,
 * stored per user and type of agreement, and come back with the agreement when the same user asks
 * for it again. The privacy policy and the terms also have addresses of their own, which return
 * bare HTML without title or version.
 */
import { allowGuests, type Feature } from '../world'
import type { Call } from '../protocol'

/**
 * Sections carry no numbers in their headings, because toHtml numbers them by position. A section
 * can therefore be reused in another document.
 */
interface Document {
  title: string
  /** Heading and paragraphs; a paragraph that starts with "- " is a list item. */
  sections: [heading: string, ...paragraphs: string[]][]
}

/**
 * Numbering starts at 1 in each document. The section "What you confirm" is second in a company
 * agreement, so it becomes "2. What you confirm", followed by its introduction and one list. Texts
 * are inserted as they are, which lets the privacy policy contain links.
 */
const toHtml = ({ sections }: Document) =>
  sections
    .map(([heading, ...paragraphs], index) => {
      // The marker "- " is cut off, and the pieces are joined without line breaks; the pattern
      // below needs this, as its dot does not match a line break.
      const body = paragraphs
        .map(text => (text.startsWith('- ') ? `<li>${text.slice(2)}</li>` : `<p>${text}</p>`))
        .join('')
      // The pattern is greedy: it reaches from the first list item to the last and wraps them in a
      // single list. The items of a section must therefore follow each other, or the paragraphs
      // between them end up inside the list.
      return `<h3>${index + 1}. ${heading}</h3>${body.replace(/(<li>.*<\/li>)/, '<ul>$1</ul>')}`
    })
    .join('')

/**
 * The user agreement borrows the fifth section, "Your choices", by its index. Inserting or moving
 * sections before it changes that document too.
 */
const PRIVACY: Document = {
  title: 'Privacy Policy',
  sections: [
    [
      'What we collect',
      'We keep only what Tesmira needs to work for you:',
      '- your phone number or e-mail address, to sign you in',
      '- your position, when you allow it, to find halal restaurants near you',
      '- photos of food packages that you scan, to read their ingredients',
      '- your orders and bookings',
    ],
    [
      'What we use it for',
      'We use your data to show halal places and products, to carry out your bookings, and to answer you when you write to us. We do not sell it, and we do not use it for advertising by others.',
    ],
    [
      'Who else sees it',
      'Restaurants and travel partners receive what they need for your booking: your name, your contact and the number of travellers. Payments are handled by the payment service that you choose; we never see your card number.',
    ],
    [
      'How long we keep it',
      'Scanned photos are deleted after 30 days. Everything else stays until you delete it, or until the law lets us delete it.',
    ],
    [
      'Your choices',
      'Under Settings, Privacy Settings, you can delete your data or close your account at any time. You can read more at <a href="https://www.tesmira.example/privacy">our web site</a>.',
    ],
    [
      'Questions',
      'Write to <a href="mailto:privacy@tesmira.example">privacy@tesmira.example</a>. We answer within seven days.',
    ],
  ],
}

/**
 * The first four sections are also used in the user agreement, so their order matters beyond this
 * document.
 */
const TERMS: Document = {
  title: 'Terms of Use',
  sections: [
    [
      'What Tesmira offers',
      'Tesmira helps you to find halal food, to plan travel and to trade. Using the app is free; tours and goods that you book or buy have the prices shown with them.',
    ],
    [
      'Halal information',
      'Halal marks come from certification bodies, from restaurants and from the analysis of ingredients. They are given with care but are no religious ruling. When in doubt, ask the restaurant or the maker.',
    ],
    [
      'Your account',
      'One person, one account. Keep your password to yourself, and tell us at once when somebody else has used it.',
    ],
    [
      'What you publish',
      'Reviews and photos stay yours. Please write what you have seen yourself, and respect others. We remove what is false, insulting or advertising.',
    ],
    [
      'Bookings and orders',
      'A contract is made between you and the travel partner or seller. Their terms of cancellation are shown before you pay.',
    ],
    ['Changes', 'We tell you in the app before these terms change. If you do not agree, you can close your account.'],
  ],
}

/**
 * The purpose continues a sentence after "want to", so it must start with a verb, as in "offer
 * products". Each duty completes "you confirm that:" and gets the list marker here, so callers
 * pass it without one.
 */
const createCompanyAgreement = (title: string, purpose: string, duties: string[]): Document => ({
  title,
  sections: [
    [
      'Who can be certified',
      `This agreement is for companies that want to ${purpose} on Tesmira. The person who signs must be allowed to act for the company.`,
    ],
    ['What you confirm', 'By signing you confirm that:', ...duties.map(duty => `- ${duty}`)],
    [
      'How we check',
      'We compare your documents with public registers and may ask for more. A check usually takes one to three working days.',
    ],
    [
      'End of certification',
      'A certification ends when your documents expire, or when what you confirmed is no longer true.',
    ],
  ],
})

/**
 * The keys are the values that clients send as type. The user agreement is put together from the
 * terms without their last two sections, plus "Your choices" from the privacy policy.
 */
const agreements: Record<string, Document> = {
  privacyPolicy: PRIVACY,
  termsOfUse: TERMS,
  userAgreement: { title: 'User Agreement', sections: [...TERMS.sections.slice(0, 4), PRIVACY.sections[4]!] },
  cookiePolicy: {
    title: 'Cookie Policy',
    sections: [
      ['On our web site', 'Our web site keeps your language and your sign-in in two cookies. There are no others.'],
      ['In the app', 'The app uses no cookies.'],
    ],
  },
  supplierCert: createCompanyAgreement('Supplier Certification Agreement', 'offer products', [
    'your business licence is valid',
    'your halal certificates are genuine and cover the products that you offer',
    'prices and minimum orders that you publish are binding for seven days',
  ]),
  buyerCert: createCompanyAgreement('Buyer Certification Agreement', 'publish purchase requests', [
    'your company buys for itself or for customers that it can name',
    'the quantities that you publish are serious',
    'you answer offers within a reasonable time',
  ]),
  buyerPublish: createCompanyAgreement('Agreement on Purchase Requests', 'publish purchase requests', [
    'the request is true and complete',
    'you will keep the contacts of suppliers to yourself',
  ]),
  travelPrdAck: {
    title: 'Travel Booking Agreement',
    sections: [
      [
        'Your booking',
        'Your booking is complete when the tour operator has confirmed it. You receive a message within 24 hours.',
      ],
      [
        'Halal on the way',
        'Meals are halal as described with the tour. Prayer times are part of the daily plan; the guide knows the nearest mosque.',
      ],
      [
        'Cancellation',
        'Free up to 15 days before departure. Later, 30 % of the price is due; within 3 days of departure, the whole price.',
      ],
      [
        'Documents',
        'Passport and visa are the traveller’s own care. Ask us when you are not sure which ones you need.',
      ],
      ['Insurance', 'We recommend a travel insurance that covers medical care abroad.'],
    ],
  },
}

const legal: Feature = () => {
  // Created with the feature, so the signatures last as long as this instance of it.
  const signatureDates = new Map<string, string>()

  // Serves both the public address and the one without guest access. For an unknown type the
  // result is undefined instead of a document. The signature date is undefined until this user has
  // signed this type.
  const getAgreement = ({ query, uid }: Call) => {
    // A request without a type is looked up like an unknown one. Months count from 0 in Date.UTC
    // below, so 8 means September.
    const document = agreements[query.type ?? '']
    return (
      document && {
        title: document.title,
        version: '2.3',
        publishTime: Date.UTC(2026, 8, 1),
        content: toHtml(document),
        signatureDate: signatureDates.get(`${uid} ${query.type}`),
      }
    )
  }
  return {
    'GET public/agreement': allowGuests(getAgreement),
    'GET agreement': getAgreement,
    'POST agreement/sign': ({ uid, body }) => {
      // The key must be built as in getAgreement, for example "7 buyerCert", or the signature is
      // not found. The first ten characters of the ISO time are the day in UTC. Signing again
      // replaces the date.
      signatureDates.set(`${uid} ${body.type}`, new Date().toISOString().slice(0, 10))
    },
    'GET public/privacy-policy': allowGuests(() => toHtml(PRIVACY)),
    'GET public/terms-use': allowGuests(() => toHtml(TERMS)),
  }
}

export default legal
