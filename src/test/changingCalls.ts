/**
 * All requests that change data on a server, grouped by how a lost response is handled. `lostResponse.test.ts` reports
 * new requests that are missing here.
 */
import { hashPassword, SAMPLE_ACCOUNT } from '../../sandbox/people'
import { sampleTours } from '../../sandbox/tours'
import type { World } from '../../sandbox/world'
import * as account from '@/api/account'
import * as address from '@/api/address'
import * as bargain from '@/api/bargain'
import * as captcha from '@/api/captcha'
import * as cart from '@/api/cart'
import * as chatHistory from '@/api/chatHistory'
import * as comments from '@/api/comments'
import * as content from '@/api/content'
import * as coupon from '@/api/coupon'
import * as feedback from '@/api/feedback'
import * as foodScanner from '@/api/foodScanner'
import * as kol from '@/api/kol'
import * as legal from '@/api/legal'
import * as link from '@/api/link'
import * as merchant from '@/api/merchant'
import * as message from '@/api/message'
import * as oldAccount from '@/api/oldAccount'
import * as order from '@/api/order'
import * as pictures from '@/api/pictures'
import * as points from '@/api/points'
import * as posts from '@/api/posts'
import * as preOrder from '@/api/preOrder'
import * as product from '@/api/product'
import * as promoter from '@/api/promoter'
import * as restaurant from '@/api/restaurant'
import * as restaurantReview from '@/api/restaurantReview'
import * as scanner from '@/api/scanner'
import * as shopOrder from '@/api/shopOrder'
import * as survey from '@/api/survey'
import * as trade from '@/api/trade'
import * as tourBooking from '@/api/tourBooking'
import * as travel from '@/api/travel'
import * as tripPlan from '@/api/tripPlan'
import * as user from '@/api/user'
import * as verification from '@/api/verification'
import * as wallet from '@/api/wallet'
import { SUCCESS } from '@/utils/server/backend'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'
import { aesEncrypt } from '@/utils/server/signedHeader'

export const SAMPLE_USER_ID = 1
const LI_MING = 2

/** A request that a test sends twice, because its response is lost. */
export interface RepeatedRequest {
  /** The function of `api/` that sends the request. */
  call: unknown
  /** Prepares the sandbox. Returns the function that sends the request. */
  prepare: (world: World) => Promise<() => Promise<unknown>>
  /** Returns the data that the request changes, to compare its effect when sent once and twice. */
  state?: (world: World) => unknown
}
const attempt =
  <V extends unknown[]>(call: (...values: V) => Promise<unknown>) =>
  (valuesFor: (world: World) => V | Promise<V>, state?: RepeatedRequest['state']): RepeatedRequest => ({
    call,
    async prepare(world) {
      const values = await valuesFor(world)
      return () => call(...values)
    },
    state,
  })

function codeFor({ codes }: World, address: string) {
  codes.send(address)
  return codes.last(address)!
}

const PUZZLE = { captchaType: 'blockPuzzle' }
async function solvePuzzle({ puzzles }: World) {
  const { data } = await captcha.sliderCaptchaGet({ ...PUZZLE, clientUid: '', areaPhoneCode: '', ts: 1 })
  const { token, secretKey = '' } = data!
  const point = JSON.stringify({ x: puzzles.x, y: 5 })
  await captcha.sliderCaptchaVerify({ ...PUZZLE, token, pointJson: aesEncrypt(point, secretKey) })
  return aesEncrypt(`${token}---${point}`, secretKey)
}
/** Like `attempt`, for requests that need a solved captcha: each one solves a new one. */
const withPuzzle = (call: unknown, send: (proof: string) => unknown): RepeatedRequest => ({
  call,
  prepare: async world => async () => send(await solvePuzzle(world)),
})

const ALL = { page: 1, limit: 50 }
const PHONE = '13900139000'
const EMAIL = 'sara@tesmira.example'
const RESTAURANT = 201
const UNPAID_BOOKING = 70_010
const BOUGHT_PRODUCT = { productId: 1, attrValueId: 1001, productNum: 1 }
const photo = new File(['photo'], 'photo.jpg', { type: 'image/jpeg' })
const progress = {}
const { signal } = new AbortController()

const peopleIn = ({ people }: World) => people.map(({ record }) => record)
const marksIn = ({ marked }: World) => marked
const certificationsIn = ({ certifications }: World) => certifications
const orderOf = async (type: shopOrder.ShopOrderFilter) =>
  (await shopOrder.getOrderList({ ...ALL, type })).data.list[0]!
const reviews = async () => (await restaurantReview.getRestaurantReviewList(RESTAURANT, 'all', 1, 20)).data.list
const commentsOn = async (postId: number) => (await comments.fetchComments(postId)).data.content
const messageIds = async () => (await chatHistory.getChatHistory()).list.map(({ id }) => id)
const scans = async () => (await scanner.getScanList({ size: 50 })).data.list

const newAddress = {
  realName: 'Sara',
  phone: '+60112223344',
  address: { province: 'Penang', city: 'George Town', district: '', cityId: 0 },
  detail: '1 Lebuh Farquhar',
  isDefault: false,
}
const lead = {
  ...{ productName: 'Dates', description: 'Fresh', quantity: 20, unit: 'KG', expiryDate: '2027-06-01' },
  ...{ images: [], certTypes: [], customization: '', patentTypes: [], region: 'MY', aggred: true },
}
const offer = {
  ...{
    name: 'Honey',
    description: 'Sidr',
    minOrder: 5,
    unit: 'KG',
    cateId: 1,
    mainImage: '/a.jpg',
    sliderImages: [],
    detailImages: [],
    productVideo: '',
  },
  ...{
    certTypes: [],
    currencyCode: 'USD',
    priceType: 'single' as const,
    minPrice: '9',
    maxPrice: '',
    patentTypes: [],
    customization: '',
    countryCode: 'MY',
  },
}
const newRestaurant = {
  ...{
    name: 'Warung Sara',
    address: '2 Jalan Ampang',
    latitude: 3.1,
    longitude: 101.7,
    restaurantTypes: [],
    is24Hours: true,
  },
  ...{ businessHours: [], phoneNumbers: [], country: { phoneCode: '60', flagUrl: '', code: 'MY' } },
}
const stars = { score: 5, foodScore: 5, serviceScore: 5, environmentScore: 5, avgPrice: 9 } as const
const company = { companyName: 'Sara Foods', brn: '12345' }
const appleLogin = { openId: 'apple-1', email: EMAIL, identityToken: 'token', authorizationCode: 'code', fullName: {} }
const serviceLogin = { accessToken: 'token', openid: 'service-1', device_id: 'phone' }

/** Requests for which the app can find out whether they have arrived. */
export const requestsWithConfirmation: RepeatedRequest[] = [
  attempt(account.registerByPhone)(
    world => [
      {
        phoneCode: '60',
        phone: '1122334455',
        code: codeFor(world, '+60 1122334455'),
        password: 'Halal2024',
        salt: '',
        inviteCode: '',
      },
    ],
    peopleIn,
  ),
  attempt(account.registerByEmail)(async world => {
    const salt = (await account.preCheckRegister({ account: EMAIL })).data!
    return [
      {
        email: EMAIL,
        code: codeFor(world, EMAIL),
        password: hashPassword('Halal2024', salt),
        salt,
        nickname: '',
        inviteCode: '',
      },
    ]
  }, peopleIn),
  attempt(account.phoneRegisterReset)(
    world => [
      {
        phoneCode: SAMPLE_ACCOUNT.phoneCode,
        account: SAMPLE_ACCOUNT.phone,
        captcha: codeFor(world, `+${SAMPLE_ACCOUNT.phoneCode} ${SAMPLE_ACCOUNT.phone}`),
        password: 'a hash',
        salt: 'c2FsdA==',
      },
    ],
    world => world.person(SAMPLE_USER_ID)!.password === 'a hash',
  ),
  attempt(oldAccount.registerReset)(
    world => [{ account: '13800138000', captcha: codeFor(world, '+86 13800138000'), password: 'Halal2025' }],
    world => world.person(LI_MING)!.password === hashPassword('Halal2025', world.person(LI_MING)!.salt),
  ),
  attempt(oldAccount.iosBinding)(world => [{ phone: PHONE, captcha: codeFor(world, PHONE) }], peopleIn),
  attempt(oldAccount.bindingPhone)(world => [{ phone: PHONE, captcha: codeFor(world, PHONE) }], peopleIn),
  attempt(verification.bindAccount)(async world => {
    const contact = { type: 'EMAIL', value: 'Sara@tesmira.example', scene: 'BIND_NEW' } as const
    const { data } = await verification.checkCode({ ...contact, code: codeFor(world, contact.value) })
    return [{ ...contact, ticket: data.ticket!, phoneCode: '' }]
  }, peopleIn),
  attempt(user.userEdit)(() => [{ nickname: 'Sara' }], peopleIn),
  attempt(user.deactivateAccount)(() => [SAMPLE_USER_ID], peopleIn),
  attempt(survey.finalizeSurvey)(
    world => {
      world.person(SAMPLE_USER_ID)!.record.isComplete = false
      return [{ userId: SAMPLE_USER_ID, complete: true, stepKey: 'final', answer: '', timestamp: 1 }]
    },
    world => world.person(SAMPLE_USER_ID)!.record.isComplete,
  ),
  attempt(points.setSignIntegral)(() => [], peopleIn),

  attempt(merchant.saveBuyerCompany)(() => [company], certificationsIn),
  attempt(merchant.saveSupplierCompany)(() => [company], certificationsIn),
  attempt(merchant.savePersonalBuyer)(
    () => [{ realName: 'Sara', idCard: '1', phone: PHONE, idCardFront: '/a.jpg', idCardBack: '/b.jpg' }],
    certificationsIn,
  ),
  attempt(trade.deamonSupplyPublish)(
    () => [lead],
    async () => (await trade.getDemandSupplyList(ALL)).data.list.map(({ productName }) => productName),
  ),
  attempt(trade.publishProduct)(
    () => [offer],
    async () => (await trade.getProductList(ALL)).data.list.map(({ name }) => name),
  ),
  attempt(kol.applyKol)(
    () => [{ contact: EMAIL, introduction: 'I cook', type: 'TRADE_SUPPLY', platforms: [] }],
    async () => (await kol.getKolList('SUPPLY')).data,
  ),

  attempt(restaurant.addRestaurant)(
    () => [newRestaurant],
    async () => (await restaurant.getRestaurantAuditList(ALL)).data.list,
  ),
  attempt(restaurant.restaurantCheckin)(
    () => [{ rid: RESTAURANT, latitude: 3.1, longitude: 101.7, coordinateType: 'wgs84' }],
    peopleIn,
  ),
  attempt(restaurant.uploadRestaurantPhoto)(
    () => [RESTAURANT, 'append_image', photo, progress],
    async () => (await restaurant.getRestaurantDetail(RESTAURANT)).data.sliderImage,
  ),
  attempt(restaurantReview.addReview)(
    () => [{ ...stars, rid: RESTAURANT, content: 'Good soup', type: 0, parentId: null, recommend: null }],
    reviews,
  ),
  attempt(restaurantReview.addReview)(
    async () => [{ rid: RESTAURANT, content: 'Thank you', type: 2, parentId: (await reviews())[0]!.id }],
    reviews,
  ),
  attempt(restaurantReview.uploadReviewPhoto)(
    async () => [{ rid: RESTAURANT, id: (await reviews())[0]!.id }, photo, progress],
    reviews,
  ),

  attempt(restaurant.favorite)(
    () => [{ rid: 202, favorite: true }],
    async () => (await restaurant.getUserRestaurantsFavoriteList(ALL)).data.list,
  ),
  attempt(tripPlan.generateTripPlanAsync)(() => [{ prompt: 'Halal food in Xi’an?', groupId: 'chat_9' }], messageIds),
  attempt(posts.likePost)(
    () => [1, true],
    async () => (await posts.fetchPostDetail(1)).data.likeCount,
  ),
  attempt(comments.createComment)(
    () => [{ postId: 1, content: 'Lovely' }],
    () => commentsOn(1),
  ),
  attempt(comments.createComment)(
    async () => [{ postId: 1, content: 'Lovely', parentId: (await commentsOn(1))[0]!.id }],
    () => commentsOn(1),
  ),
  attempt(chatHistory.deleteChatHistory)(
    async () => [(await chatHistory.getChatHistory()).list[0]!.group_id!],
    messageIds,
  ),
  attempt(scanner.deleteProduct)(async () => [(await scans()).at(-1)!.taskId], scans),
  attempt(tourBooking.createTourBooking)(
    () => [
      {
        productType: 'TRAVEL',
        productId: '3',
        productName: 'Tour',
        userId: SAMPLE_USER_ID,
        departureDate: '2099-01-31',
        participants: 1,
        contactName: 'Amina',
        contactPhone: '1',
        travelerInfo: { adults: [{ firstName: 'Amina', lastName: 'Rahman', passportId: 'A1' }], children: [] },
        currency: sampleTours[2]!.currency!,
        totalAmount: sampleTours[2]!.price!,
        paymentMethod: 'paypal',
        remark: '',
      },
    ],
    ({ orders }) => orders.length,
  ),
  attempt(preOrder.orderCreate)(
    async () => {
      const { preOrderNo } = (await preOrder.createPreOrder('buyNow', [BOUGHT_PRODUCT])).data
      const { orderDetailList, payFee } = (await preOrder.loadPreOrderApi(preOrderNo)).data.orderInfoVo
      const choices = { addressId: 1, couponId: 0, useIntegral: false, shippingType: 1 as const }
      const request = { ...choices, preOrderNo, payType: 'yue', payChannel: '', mark: '', realName: '', phone: '' }
      return [{ ...request, storeId: 0 }, orderDetailList, payFee!]
    },
    ({ shopOrders }) => shopOrders.length,
  ),
  attempt(order.cancelTourBooking)(
    () => [UNPAID_BOOKING, 'Changed plans'],
    ({ orders }) => orders,
  ),

  attempt(address.editAddress)(
    () => [{ id: 0, ...newAddress }],
    ({ addresses }) => addresses,
  ),
  attempt(address.delAddress)(
    () => [2],
    ({ addresses }) => addresses,
  ),
  attempt(coupon.setCouponReceive)(async () => [(await coupon.getCoupons(ALL)).data.list[0]!], marksIn),
  attempt(bargain.postBargainStart)(
    ({ bargainOffers }) => [bargainOffers[0]!.id],
    ({ bargains }) => bargains,
  ),
  attempt(bargain.postBargainHelp)(
    ({ bargains, bargainOffers }) => {
      const ofLiMing = { id: 9, offer: bargainOffers[1]!, uid: LI_MING, cuts: [] }
      bargains.push(ofLiMing)
      return [{ bargainId: ofLiMing.offer.id, bargainUserId: ofLiMing.id, bargainUserUid: LI_MING }]
    },
    ({ bargains }) => bargains.at(-1)!.cuts,
  ),
  attempt(shopOrder.orderCancel)(
    async () => [await orderOf(0)],
    ({ shopOrders }) => shopOrders,
  ),
  attempt(shopOrder.orderDel)(
    async () => [await orderOf(4)],
    ({ shopOrders }) => shopOrders,
  ),
  attempt(shopOrder.orderTake)(
    async () => [await orderOf(2)],
    ({ shopOrders }) => shopOrders,
  ),
  attempt(shopOrder.orderComment)(
    async () => {
      const { orderId, orderInfoList } = await orderOf(3)
      const { productId, attrId } = orderInfoList[0]!
      return [
        {
          comment: 'Sweet',
          productScore: 5,
          serviceScore: 5,
          pics: '',
          productId: productId!,
          orderNo: orderId,
          unique: Number(attrId),
          sku: '',
        },
      ]
    },
    ({ goodsReviews }) => goodsReviews,
  ),
  attempt(shopOrder.orderRefundVerify)(
    async () => [
      { text: 'Too late', refund_reason_wap_explain: '', refund_reason_wap_img: '', uni: (await orderOf(1)).orderId },
    ],
    ({ shopOrders }) => shopOrders,
  ),
]

/**
 * Requests that the user can simply send again after a lost response: the second has the same result, or does no harm.
 */
export const repeatableRequests: RepeatedRequest[] = [
  attempt(account.preCheckAccount)(() => [{ phoneCode: '', account: SAMPLE_ACCOUNT.email }]),
  attempt(account.loginH5)(world => [
    { account: SAMPLE_ACCOUNT.email, password: world.person(SAMPLE_USER_ID)!.password, spread: '' },
  ]),
  withPuzzle(account.smsLogin, proof => account.smsLogin(SAMPLE_ACCOUNT.phoneCode, SAMPLE_ACCOUNT.phone, proof)),
  withPuzzle(account.emailLoginSend, proof => account.emailLoginSend(SAMPLE_ACCOUNT.email, proof)),
  attempt(account.appleLogin)(() => [appleLogin], peopleIn),
  attempt(account.googleLogin)(() => [serviceLogin], peopleIn),
  attempt(account.facebookLogin)(() => [serviceLogin], peopleIn),
  attempt(account.wechatLogin)(() => [{ code: 'code', loginScene: 'app' }], peopleIn),
  withPuzzle(account.sendSmsRegisterCode, captchaCode =>
    account.sendSmsRegisterCode({ value: PHONE, phoneCode: '86', phone: PHONE, captchaCode }),
  ),
  withPuzzle(account.sendEmailRegisterCode, captchaCode =>
    account.sendEmailRegisterCode({ value: EMAIL, type: 'EMAIL', scene: 'REGISTER', email: EMAIL, captchaCode }),
  ),
  attempt(account.preCheckRegister)(() => [{ account: EMAIL }]),
  attempt(account.registerVerify)(() => [{ phone: PHONE }]),
  attempt(verification.sendCode)(() => [{ type: 'EMAIL', value: EMAIL, scene: 'BIND_NEW' }]),
  attempt(captcha.sliderCaptchaGet)(() => [{ ...PUZZLE, clientUid: '', areaPhoneCode: '', ts: 1 }]),
  withPuzzle(captcha.sliderCaptchaVerify, proof => proof),

  attempt(user.editCompanyInfo)(() => [{ businessType: 'SUPPLIER' }], peopleIn),
  {
    call: user.getLogout,
    // the second request is sent without a signed-in user
    prepare: async () => () =>
      user.getLogout().catch((error: unknown) => {
        if (!(error instanceof SignInRequiredError)) throw error
        return SUCCESS
      }),
    state: ({ tokens }) => tokens.size,
  },
  {
    call: account.bindUserInviteCode,
    // the server refuses the second request, which tells the user that the first one has arrived
    prepare:
      async ({ people }) =>
      () =>
        account
          .bindUserInviteCode(people.find(({ record }) => record.uid === LI_MING)!.inviteCode)
          .catch((error: unknown) => {
            if (!(error instanceof RefusedError)) throw error
            return SUCCESS
          }),
    state: ({ people }) => people.map(({ referrer }) => referrer),
  },
  attempt(user.deleteUserData)(() => [SAMPLE_USER_ID], peopleIn),
  attempt(feedback.submitFeedback)(() => [
    { title: 'Grey map', content: 'The map stays grey', contact: EMAIL, images: [] },
  ]),
  attempt(survey.sendQuestionnaire)(() => [{ questionnaireType: 'trader' }]),
  attempt(user.updateUserLanguage)(() => ['ar']),
  attempt(user.updateUserShippingCountry)(() => ['MY']),
  attempt(user.updateUserCurrency)(() => ['MYR']),
  attempt(user.bindReferrer)(() => ['2']),
  attempt(user.action)(() => [{ actionType: 'FAVORITE', targetType: 'TRAVEL_PRODUCT', targetId: 3 }], marksIn),
  attempt(user.actionCancel)(() => [{ actionType: 'FAVORITE', targetType: 'TRAVEL_PRODUCT', targetId: 1 }], marksIn),
  attempt(survey.savePartialAnswer)(
    () => [{ userId: SAMPLE_USER_ID, stepKey: 'role', stepType: 'single', answer: ['buyer'], timestamp: 1 }],
    async () => (await survey.fetchDraft(new AbortController().signal)).data,
  ),
  attempt(survey.logVisit)(() => [
    {
      userType: 'supplier',
      userId: SAMPLE_USER_ID,
      timestamp: 1,
      deviceInfo: { platform: '', model: '', system: '', language: '', version: '' },
    },
  ]),
  attempt(legal.signAgreement)(
    () => [
      {
        userId: SAMPLE_USER_ID,
        type: 'buyerCert',
        lang: 'en',
        platform: 'iOS',
        appVersion: '1',
        systemVersion: '18',
        signature: '',
      },
    ],
    async () => (await legal.getAgreement({ type: 'buyerCert', lang: 'en' } as never)).data,
  ),
  attempt(merchant.modifyMerchant)(
    () => [{ companyName: 'Sara Foods' }],
    ({ ownCompanies }) => ownCompanies,
  ),
  attempt(merchant.modifyMerchantUser)(
    () => [{ contactPosition: 'Owner' }],
    ({ ownCompanies }) => ownCompanies,
  ),
  attempt(link.linkCreate)(() => [
    { originalUrl: 'https://www.tesmira.example/a', userId: SAMPLE_USER_ID, description: 'A tour' },
  ]),
  attempt(message.markMessagesRead)(
    async () => [
      {
        all: true,
        sessionId: String((await message.getMessageList('ALL')).data.list.find(({ unread }) => unread)!.id),
      },
    ],
    async () => (await message.getMessageList('ALL')).data.list,
  ),

  // users can like a review several times, so a second like does no harm
  attempt(restaurantReview.reviewLike)(async () => [{ commentId: (await reviews())[0]!.id, like: true }]),
  attempt(comments.deleteComment)(
    async () => [(await comments.createComment({ postId: 1, content: 'Lovely' })).data.id],
    () => commentsOn(1),
  ),
  // if this is sent twice, the second plan does no harm: the screen shows only the newest, and no other screen lists
  // saved plans
  attempt(tripPlan.saveItinerary)(() => [
    {
      title: 'Istanbul',
      destination: 'Istanbul',
      totalDays: 4,
      budget: 900,
      itineraryJson: '{}',
      itineraryHash: '1',
      planType: 'AI',
    },
  ]),

  attempt(address.editAddress)(
    () => [{ id: 1, ...newAddress }],
    ({ addresses }) => addresses,
  ),
  attempt(address.setAddressDefault)(
    () => [2],
    ({ addresses }) => addresses,
  ),
  attempt(product.collectAdd)(() => [3], marksIn),
  attempt(product.collectDel)(async () => {
    await product.collectAdd(3)
    return [3]
  }, marksIn),
  attempt(product.collectAll)(() => [[3, 4]], marksIn),
  attempt(cart.changeCartNum)(
    world => [world.cart[0]!.id, 4],
    world => world.cart,
  ),
  attempt(cart.cartDel)(
    world => [[world.cart[0]!.id]],
    world => world.cart,
  ),
  attempt(cart.getResetCart)(
    world => {
      const { id, productId, variantId } = world.cart[0]!
      const other = world.goods
        .find(product => product.id === productId)!
        .variants.find(variant => variant.id !== variantId && variant.stock)!
      return [{ id, productId, num: 1, unique: other.id }]
    },
    world => world.cart,
  ),
  attempt(preOrder.createPreOrder)(world => ['shoppingCart', [{ shoppingCartId: world.cart[0]!.id }]]),
  attempt(preOrder.postOrderComputed)(async world => {
    const { data } = await preOrder.createPreOrder('shoppingCart', [{ shoppingCartId: world.cart[0]!.id }])
    return [{ preOrderNo: data.preOrderNo, addressId: 1, couponId: 0, useIntegral: false, shippingType: 1 }]
  }),
  attempt(shopOrder.orderProduct)(async () => {
    const { id, orderInfoList } = await orderOf(3)
    return [{ orderId: Number(id), uni: Number(orderInfoList[0]!.attrId) }]
  }),
  attempt(shopOrder.qrcodeApi)(() => [{ text: 'code', width: '1', height: '1' }]),
  attempt(points.postSignUser)(() => []),
  attempt(order.unifiedPaymentOrder)(({ orders }) => {
    const { currency, totalAmount: amount } = orders[0]!
    return [
      {
        orderId: UNPAID_BOOKING,
        paymentMethod: 'paypal',
        currency,
        amount,
        description: '',
        returnUrl: null,
        cancelUrl: null,
      },
    ]
  }),

  attempt(foodScanner.analyzePackage)(() => [photo, signal]),
  attempt(foodScanner.identifyRestaurant)(() => [photo, signal]),
  attempt(foodScanner.translateMenuPhoto)(() => [photo, signal]),

  // an uploaded picture is not visible until a record refers to it
  attempt(pictures.uploadTradePicture)(() => [photo, { module: 'PRODUCT' }]),
  attempt(pictures.uploadSelectedImage)(() => [
    { url: 'user/upload/image', name: 'multipart', model: 'user', pid: 1 },
    photo,
  ]),
  attempt(pictures.uploadScreenshot)(() => [photo, progress]),
  attempt(pictures.uploadOrderPhoto)(() => [photo, progress]),
  attempt(pictures.uploadPaymentCode)(() => [photo, progress]),
  attempt(pictures.imageBase64)(({ people }) => [people[0]!.record.avatar!]),
]

type Call = (...values: never[]) => Promise<unknown>

/** Requests for which the app cannot find out whether they have arrived: it tells the user so. */
export const requestsWithUnknownResult: Call[] = [
  ...[
    account.loginMobile,
    account.loginEmailCode,
    oldAccount.getUserPhone,
    oldAccount.bindingVerify,
    verification.checkCode,
  ],
  ...[scanner.scanProduct, scanner.uploadPackage, cart.postCartAdd],
  // an offer in the format of the older screens
  trade.deamonSupplyPublish,
  ...[
    trade.submitOffer,
    order.createOrder,
    restaurant.optRestaurant,
    posts.createPost,
    travel.postTravelProductReview,
    wallet.createRecharge,
  ],
]

/** Requests that the app remembers until the server confirms them. The journeys test what happens on repeated taps. */
export const trackedRequests: Call[] = [
  ...[order.wechatOrderPay, order.capturePayPalOrder, promoter.extractCash, wallet.transferIn],
  ...[message.sendMessage],
]

/** Repeatable requests that no screen uses yet. The sandbox does not support them. */
export const unusedRequests: Call[] = [
  ...[
    content.refreshCmsContent,
    order.updateOrderStatus,
    order.updatePaymentStatus,
    order.reconcilePayment,
    scanner.updateProductStatus,
  ],
  ...[
    travel.likeTravelProduct,
    travel.unlikeTravelProduct,
    travel.favoriteTravelProduct,
    travel.unfavoriteTravelProduct,
    travel.shareTravelProduct,
  ],
  ...[
    restaurant.recognizeRestaurant,
    restaurant.translateMenu,
    tripPlan.syncProfile,
    tripPlan.updateTripPlanStatus,
    tripPlan.generateTripPlan,
  ],
]
