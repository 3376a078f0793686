import { ResponseVariants } from './responseVariants'

const PICTURE = '/pictures/food/curry-rice-20.jpg'

const row = {
  id: 1,
  image: PICTURE,
  storeName: '◆ Medjool dates',
  price: '24.90',
  vip_price: '22.00',
  sales: 120,
  ficti: 30,
  unitName: 'box',
  activityH5: { type: '1', id: 5 },
}
const plain = { id: 2, image: PICTURE, storeName: '◆ Olive oil', price: 12, sales: 1, ficti: 0, unitName: 'bottle' }
const hot = [row, plain].map(product => ({ ...product, storeName: product.storeName.slice(2) }))

const review = {
  avatar: '/pictures/people/4.jpg',
  nickname: 'Sara',
  score: 5,
  createTime: '2027-01-02 10:00',
  sku: 'Large',
  comment: 'Soft and sweet',
  pics: [PICTURE],
  merchantReplyContent: 'Thank you',
}

const coupon = {
  id: 1,
  name: '◆ Ramadan gift',
  money: '5.50',
  minPrice: '20.00',
  useType: 1,
  day: 0,
  useStartTimeStr: '2027-01-01',
  useEndTimeStr: '2027-12-31',
  isUse: 0,
}
const own = { ...coupon, validStr: 'usable' }

const address = {
  id: 1,
  realName: '◆ Amina',
  phone: '13812345678',
  province: 'Selangor',
  city: 'Shah Alam',
  cityId: 4,
  district: 'Section 7',
  detail: '◆ 18 Jalan Masjid',
  postCode: '40000',
  isDefault: 1,
}

const store = {
  id: 1,
  name: '◆ Tesmira at the park',
  image: PICTURE,
  address: 'Jalan Taman',
  detailedAddress: 'Ground floor',
  distance: 1500,
  latitude: '3.139',
  longitude: 101.687,
  phone: '03-1234 5678',
}

const lines = [
  {
    image: PICTURE,
    storeName: '◆ Medjool dates',
    price: '24.90',
    cartNum: 2,
    suk: 'Large',
    productId: 1,
    attrId: 1001,
  },
  { productName: '◆ Olive oil', price: 12, payNum: 1 },
]
const order = {
  id: 1001,
  orderId: 'TS1001',
  orderNumber: '',
  createTime: '2027-01-02 10:00',
  orderStatus: 'Shipped',
  orderStatusMsg: 'Shipped',
  statusPic: PICTURE,
  activityType: '普通',
  paid: true,
  status: 1,
  refundStatus: 0,
  refundReason: null,
  shippingType: 1,
  deliveryType: 'express',
  deliveryName: 'FastPost',
  deliveryId: 'FP1',
  verifyCode: '',
  systemStore: {
    name: 'Tesmira at the park',
    phone: '03-1234 5678',
    address: 'Jalan Taman',
    detailedAddress: 'Ground floor',
    latitude: '3.139',
    longitude: '101.687',
    dayTime: '09:00,21:00',
  },
  realName: 'Amina',
  userPhone: '13812345678',
  userAddress: '18 Jalan Masjid',
  orderInfoList: lines,
  totalNum: 3,
  proTotalPrice: '61.80',
  payPostage: '0.00',
  couponId: 0,
  couponPrice: '0.00',
  useIntegral: 0,
  deductionPrice: '0.00',
  payPrice: '61.80',
  payTypeStr: 'Balance',
  payType: 'yue',
  mark: '',
  type: 0,
  combinationId: 0,
  pinkId: 0,
}
const article = {
  id: 1,
  title: '◆ How dates are grown',
  createTime: '2027-01-02',
  imageInput: PICTURE,
  author: 'Omar',
  visit: 90,
}

const totals = {
  proTotalFee: '61.80',
  couponFee: '0.00',
  deductionPrice: '0.00',
  freightFee: '0.00',
  payFee: '61.80',
  userIntegral: 320,
  surplusIntegral: 320,
  usedIntegral: 0,
  useIntegral: false,
}

const pre = {
  orderInfoVo: { ...totals, orderDetailList: lines, orderProNum: 3, addressId: 1, userBalance: '56.50' },
  yuePayStatus: 1,
  payWeixinOpen: '1',
  storeSelfMention: 'true',
}

/** The shop: products, reviews, carts, coupons, addresses, orders and articles. */
export default {
  'GET products': { list: [row, plain] },
  'GET product/hot': { list: hot },
  'POST user/upload/image': { url: PICTURE },
  'POST file/upload/image': { url: PICTURE },
  'GET product/good': { list: hot },
  'GET product/detail/:id': {
    productInfo: {
      id: 1,
      storeName: '◆ Medjool dates',
      image: PICTURE,
      sliderImage: `["${PICTURE}"]`,
      videoLink: '',
      price: '24.90',
      vipPrice: '22.00',
      otPrice: '29.90',
      stock: 12,
      sales: 120,
      ficti: 30,
      unitName: 'box',
      content: '<p>Grown in Medina</p>',
    },
    userCollect: false,
    productAttr: [{ id: 1, isDel: false, productId: 1, type: 0, attrName: 'Size', attrValues: 'Small,Large' }],
    productValue: { Small: { id: 1001, image: PICTURE, price: '24.90', stock: 12 } },
    priceName: '0',
    activityAllH5: [{ type: '3', id: 1 }],
    storeInfo: { id: 1, image: PICTURE, storeName: '◆ Medjool dates', price: '24.90', otPrice: '29.90' },
  },
  'GET category': [
    {
      id: 1,
      name: '◆ Sweets',
      child: [
        { id: 11, name: '◆ Dates', extra: PICTURE },
        { id: 12, name: '◆ Honey' },
      ],
    },
  ],
  'GET search/keyword': [{ title: '◆ Honey' }],
  'GET reply/config/:id': { sumCount: 2, goodCount: 2, inCount: 0, poorCount: 0, replyChance: 1, replyStar: 9 },
  'GET reply/product/:id': { productReply: review },
  'GET reply/list/:id': {
    list: [
      review,
      { nickname: '◆ Omar', score: 4, createTime: '2027-01-01 10:00', comment: 'Good' },
      { nickname: '◆ Lina', score: 4, createTime: '2027-01-01 10:00', comment: 'Good' },
    ],
  },

  'GET cart/count': { count: 2 },
  'GET cart/list': {
    list: [
      {
        id: 1,
        productId: 1,
        image: PICTURE,
        storeName: '◆ Medjool dates',
        suk: 'Large',
        price: '24.90',
        cartNum: 2,
        stock: 12,
        attrStatus: true,
      },
      { id: 2, productId: 2, storeName: '◆ Olive oil', price: 12, cartNum: 1, attrStatus: false },
    ],
  },

  'GET coupons': [coupon, { id: 2, name: '◆ Welcome', day: 7, isUse: 2 }],
  'GET coupon/list': { list: [own, { id: 1, name: '◆ Ramadan gift', money: 5, validStr: 'notStart' }] },
  'GET coupons/order/:id': [coupon],

  'GET address/list': { list: [address, { ...address, id: 2, realName: '◆ Yusuf', isDefault: 0 }] },
  'GET address/detail/:id': address,
  'POST address/edit': { id: 3 },
  'GET store/list': {
    list: [store, { id: 2, name: '◆ Tesmira downtown', address: 'Jalan Raja', detailedAddress: 'First floor' }],
  },

  'GET order/data': {
    orderCount: 9,
    sumPrice: '412.50',
    unPaidCount: 1,
    unShippedCount: 1,
    receivedCount: 1,
    evaluatedCount: 1,
    completeCount: 1,
    refundCount: 1,
  },
  'GET order/list': {
    list: [
      order,
      {
        id: 1002,
        orderId: 'TS1002',
        createTime: '2027-01-01 10:00',
        orderStatus: 'Unpaid',
        paid: false,
        status: 0,
        refundStatus: 0,
        orderInfoList: lines,
        totalNum: 3,
        payPrice: '61.80',
        type: 0,
      },
    ],
  },
  'GET order/detail/:id': new ResponseVariants(order, {
    id: 1001,
    orderId: 'TS1001',
    paid: true,
    status: 0,
    refundStatus: 0,
    shippingType: 1,
    orderInfoList: lines,
    totalNum: 3,
    payPrice: '61.80',
    type: 0,
  }),
  'POST qrcode/str2base64': { code: 'data:image/png;base64,iVBORw0KGgo=' },
  'POST qrcode/base64': { code: 'data:image/png;base64,iVBORw0KGgo=' },
  'GET order/express/:id': {
    order: {
      deliveryName: '◆ Fast Post',
      deliveryId: 'FP1',
      info: [{ productImg: PICTURE, productName: '◆ Medjool dates', price: '24.90', payNum: 2 }],
    },
    express: { list: [{ status: '◆ On the road', time: '2027-01-03 08:00' }] },
  },
  'POST order/product': {
    productId: 1,
    sku: '',
    image: PICTURE,
    storeName: '◆ Medjool dates',
    truePrice: '24.90',
    cartNum: 2,
  },
  'GET order/apply/refund/:id': { orderInfoList: lines, totalNum: 3, payPrice: '61.80' },
  'GET order/refund/reason': ['Came too late'],

  'POST order/pre/order': { preOrderNo: 'P1' },
  // the ids of promotions are set only if the products belong to one
  'GET order/load/pre/:id': new ResponseVariants(
    { ...pre, orderInfoVo: { ...pre.orderInfoVo, bargainId: 0, combinationId: 1, seckillId: 0 } },
    pre,
  ),
  'POST order/computed/price': totals,
  'POST order/create': { orderNo: 'TS1003' },

  'GET article/hot/list': { list: [article, { id: 2, title: '◆ Honey from Yemen' }] },
  'GET article/banner/list': { list: [{ id: 1, imageInput: PICTURE }] },
  'GET article/category/list': { list: [{ id: 3, name: '◆ Recipes' }] },
  'GET article/list/:id': { list: [article] },
  'GET article/info': { ...article, content: '<p>◆ In the shade of palms.</p>', productId: 1 },
}
