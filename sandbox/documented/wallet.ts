import { ResponseVariants } from './responseVariants'

/** Balances, points and promoter earnings. */
export default {
  'GET wallet/recharge': {
    rechargeQuota: [
      { id: 1, price: 100, giveMoney: 5 },
      { id: 2, price: '200' },
    ],
    rechargeAttention: ['◆ It stays for a year'],
  },
  'POST wallet/recharge': new ResponseVariants(
    { payType: 'weixin', jsConfig: { appid: 'wx1', prepayid: 'wx7' } },
    { payType: 'weixinh5' },
  ),
  'GET wallet/balance': { nowMoney: '56.50', orderStatusSum: '412.50' },
  'GET wallet/bills': {
    list: [
      {
        date: '◆ 2027-01',
        list: [
          { title: '◆ Recharge', add_time: '2027-01-02 10:00', pm: 2, number: '100.00' },
          { title: '◆ Order', add_time: '2027-01-01 10:00', pm: 0, number: 12 },
        ],
      },
      { date: '◆ 2026-12', list: [{ title: '◆ Order', add_time: '2026-12-31 10:00', pm: false, number: '5.00' }] },
    ],
  },
  'GET member/levels': [{ experience: 0 }, { experience: 100 }, { experience: 500 }],
  'GET member/experience': {
    list: [
      { title: '◆ Signed in', createTime: '2027-01-02', type: 1, experience: 10 },
      { title: '◆ Order cancelled', createTime: '2027-01-01', experience: 20 },
    ],
  },

  'GET integral/user': { integral: 320, sumIntegral: 500, deductionIntegral: 180, frozenIntegral: 0 },
  'GET integral/list': {
    list: [
      { title: '◆ A restaurant visited', updateTime: '2027-01-02 10:00', type: 1, integral: 10 },
      { title: '◆ Spent', type: 2, integral: 5 },
      { title: '◆ Spent again', type: 2, integral: 5 },
    ],
  },
  'GET user/sign/config': [{ integral: 5 }, { integral: 10 }],
  'POST user/sign/user': { integral: 320, sumSignDay: 9, signNum: 1, isDaySign: false },
  'GET user/sign/list': {
    list: [
      { title: '◆ Day 1', createDay: '2027-01-02', number: 5 },
      { title: '◆ Day 2', createDay: '2027-01-01', number: 10 },
    ],
  },
  'POST user/sign/integral': { integral: 10 },
  'GET user/sign/month': {
    list: [
      {
        month: '◆ 2027-01',
        list: [
          { title: '◆ Day 1', createDay: '2027-01-02', number: 5 },
          { title: '◆ Day 1 again', createDay: '2027-01-02', number: 5 },
        ],
      },
    ],
  },

  'GET promoter/summary': { commissionCount: '90.12', lastDayCount: 3.5, extractCount: '300.00' },
  'GET promoter/payouts': {
    list: [
      {
        date: '◆ 2027-01',
        list: [
          { status: 1, createTime: '2027-01-02 10:00', extractPrice: '100.00' },
          { status: 0, createTime: '2027-01-02 10:00', extractPrice: '100.00' },
        ],
      },
    ],
  },
  'GET promoter/commissions': {
    list: [
      {
        date: '◆ 2027-01',
        list: [
          { title: '◆ An order of Sara', updateTime: '2027-01-02 10:00', type: 1, price: '2.50' },
          { title: '◆ Paid out', type: 2, price: '1.00' },
        ],
      },
    ],
  },
  'GET promoter/people/count': { count: 3, total: 2, totalLevel: 1 },
  'GET promoter/people': {
    list: [
      {
        avatar: '/pictures/people/4.jpg',
        nickname: '◆ Sara',
        time: '2027-01-02 10:00',
        childCount: 1,
        orderCount: 2,
        numberCount: '50.00',
      },
      { nickname: '◆ Omar', time: '2027-01-01 10:00' },
      { nickname: '◆ Lina', time: '2027-01-01 10:00' },
    ],
  },
  'GET promoter/orders': {
    list: [
      {
        time: '◆ 2027-01',
        count: 2,
        child: [
          {
            avatar: '/pictures/people/4.jpg',
            nickname: '◆ Sara',
            number: '2.50',
            orderNumber: 'TS1',
            time: '2027-01-02 10:00',
          },
          { nickname: '◆ Omar', number: 1, orderId: 'TS2' },
        ],
      },
    ],
    count: 2,
  },
  'GET promoter/rank': [
    { uid: 1, avatar: '/pictures/people/1.jpg', nickname: '◆ Amina', spreadCount: 3 },
    { uid: 2, nickname: '◆ Omar', spreadCount: 1 },
    {},
  ],
  'GET promoter/commission/rank': [
    { avatar: '/pictures/people/1.jpg', nickname: '◆ Amina', brokeragePrice: '12.30' },
    { nickname: '◆ Omar', brokeragePrice: 1 },
    { nickname: '◆ Lina', brokeragePrice: 1 },
  ],
  'GET promoter/commission/place': 0,
  'GET promoter/payout/rules': { minPrice: 10, commissionCount: '90.12', brokenCommission: '5.00', brokenDay: 7 },
  'GET promoter/payout/banks': ['Maybank'],

  'GET survey/draft': { answers: { identity: ['tourist'] } },
  'GET survey/completed': true,
}
