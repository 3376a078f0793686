/**
 * Describes the answers for flash sales, group purchases and bargains: lists, details, and a
 * user's own progress. In the lists the second row drops optional fields such as `image`, and
 * merging both rows keeps them allowed. Amounts occur as text and as numbers, '19.90' beside 9,
 * and carry no `currency`, which the field filter lets through anyway. The bargain figures belong
 * together: from 9.90 down to 1.00 there is 8.90 to cut, 4.00 is done, 4.90 remains, and 4.00 of
 * 8.90 is about 45 percent.
 */
const PICTURE = '/pictures/food/curry-rice-21.jpg'
/**
 * Months count from 0, so this is 1 January 2037 in UTC, as 2_114_380_800_000 milliseconds.
 * `stopTime` takes it unchanged, whereas `timeSwap` is text in seconds, '2114380800'. A date that
 * has passed would turn the running offers into ended ones.
 */
const SOON = Date.UTC(2037, 0, 1)

/**
 * Shared by the flash sale and group purchase details. `attrValues` is one comma-separated text,
 * and each option is a key of `productValue`, as `Small` is. The index treats `productValue` as a
 * dictionary: an entry for `Large` is kept too, reduced to the fields documented for `Small`.
 */
const attributes = [{ id: 1, isDel: false, productId: 1, type: 0, attrName: 'Size', attrValues: 'Small,Large' }]

/** Flash sales, group purchases and bargains. */
export default {
  'GET seckill/header': [{ time: '10:00,14:00', statusName: '◆ On now', slide: [{ sattDir: PICTURE }] }],
  'GET seckill/list': {
    list: [
      {
        id: 1,
        image: PICTURE,
        title: '◆ Medjool dates',
        price: '19.90',
        otPrice: '24.90',
        quota: 5,
        unitName: 'box',
        percent: 60,
      },
      { id: 2, title: '◆ Honey', price: 9, quota: 1 },
    ],
  },
  'GET seckill/detail/:id': {
    storeSeckill: {
      productId: 1,
      storeName: '◆ Medjool dates',
      image: PICTURE,
      info: 'From Medina',
      content: '<p>Grown in Medina</p>',
      sliderImage: `["${PICTURE}"]`,
      price: '19.90',
      otPrice: '24.90',
      unitName: 'box',
      sales: 120,
      ficti: 30,
      quota: 5,
      quotaShow: 8,
      stock: 5,
      num: 1,
      seckillStatus: 2,
      timeSwap: String(SOON / 1000),
    },
    productAttr: attributes,
    productValue: { Small: { id: 1001, image: PICTURE, price: '19.90', stock: 5, quota: 5, quotaShow: 8 } },
    userCollect: false,
  },

  'GET combination/header': {
    avatarList: ['/pictures/people/4.jpg'],
    bannerList: [{ value: PICTURE }],
    totalPeople: 1268,
  },
  'GET combination/list': {
    list: [
      { id: 1, image: PICTURE, title: '◆ Medjool dates', price: '18.67', otPrice: '24.90', people: 3 },
      { id: 2, title: '◆ Honey', price: 9, people: 2 },
    ],
  },
  'GET combination/detail/:id': {
    storeCombination: {
      productId: 1,
      storeName: '◆ Medjool dates',
      image: PICTURE,
      content: '<p>Grown in Medina</p>',
      sliderImage: `["${PICTURE}"]`,
      price: '18.67',
      otPrice: '24.90',
      unitName: 'box',
      people: 3,
      sales: 120,
      ficti: 30,
      quotaShow: 40,
      onceNum: 2,
    },
    pinkList: [{ id: 11, avatar: '/pictures/people/4.jpg', nickname: '◆ Sara', count: 1, stopTime: SOON }],
    pinkOkList: [{ nickname: 'Omar' }],
    pinkOkSum: '3',
    productAttr: attributes,
    productValue: { Small: { id: 1001, image: PICTURE, price: '18.67', quota: 5, quotaShow: 40 } },
    userCollect: false,
  },
  'GET combination/pink/:id': { storeCombination: { image: PICTURE } },

  'GET bargain/header': {
    bargainTotal: 12,
    bargainSuccessList: [{ avatar: '/pictures/people/4.jpg', nickName: 'Sara', title: 'Medjool dates' }],
  },
  'GET bargain/list': {
    list: [
      { id: 9, title: '◆ Olive soap', image: PICTURE, minPrice: '1.00', quota: 3, stopTime: SOON },
      { id: 10, title: '◆ Honey', quota: 0, stopTime: SOON },
    ],
  },
  'GET bargain/detail': {
    title: '◆ Olive soap',
    image: PICTURE,
    minPrice: '1.00',
    price: '9.90',
    quota: 3,
    unitName: 'piece',
    stopTime: SOON,
    sales: 12,
    content: '<p>◆ Cooked for seven days</p>',
    attrValueId: 1101,
    productId: 9,
  },
  'GET bargain/user': {
    bargainStatus: 3,
    storeBargainUserId: 77,
    alreadyPrice: '4.00',
    surplusPrice: '4.90',
    bargainPercent: 45,
    userHelpList: [{ avatar: '/pictures/people/4.jpg', nickname: '◆ Lina', addTimeStr: '2027-01-02', price: '4.00' }],
  },
  'POST bargain/start': { storeBargainUserId: 77 },
  'POST bargain/help': { bargainPrice: '1.20' },
  'GET bargain/record': {
    list: [
      {
        id: 9,
        bargainUserId: 77,
        title: '◆ Olive soap',
        image: PICTURE,
        status: 3,
        stopTime: SOON,
        surplusPrice: '1.00',
        isOrder: true,
        isPay: false,
        isDel: false,
        orderNo: 'TS1004',
      },
      { id: 9, bargainUserId: 78, title: '◆ Olive soap, once more', status: 2, stopTime: SOON },
    ],
  },
}
