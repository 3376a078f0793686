/*
 * Maps requests, written as method and path, to sample answers for sign-in, user, public and
 * message data. The index spreads this map into its table, where the keys become route patterns
 * and the values say which fields a sandbox response may keep. Rows of a list are merged into one:
 * `countryLocalName` stays allowed for every country although the second row lacks it. A field
 * documented as null, such as `updateDescription`, still counts as known because its name is
 * present. Answers that are bare strings have no fields to filter, so data for them passes
 * unchanged.
 */
import { ResponseVariants } from './responseVariants'

/**
 * Used twice by `POST captcha/get`: copied into the full variant, which adds `secretKey`, and as
 * it stands for the minimal one. The merged fields therefore include `secretKey`, while
 * getMinimalResponse returns an answer without it. A field added here becomes part of both
 * variants, which declares it as required; an optional one belongs beside `secretKey` instead.
 */
const puzzle = { originalImageBase64: 'iVBORw0KGgo=', jigsawImageBase64: 'iVBORw0KGgo=', token: 'puzzle' }
/**
 * One object shared by the login and register routes that answer with a session, so a change here
 * reaches all of them at once. For example, `{ token, uid, extra }` sent for `POST login/phone` is
 * cut to `token` and `uid` unless sandboxFields lists `extra` for that route. The routes hold the
 * same reference, so writing to one answer would alter the others.
 */
const signIn = { token: 'a-token', uid: 1 }

/** Accounts, sign-ins, user data and public data. */
export default {
  'POST login/precheck': 'c2FsdA==',
  'POST login': signIn,
  'POST login/mobile': signIn,
  'POST login/email/code': signIn,
  'POST login/phone': signIn,
  'POST apple/login': signIn,
  'POST google/login': signIn,
  'POST facebook/login': signIn,
  'POST wechat/login': signIn,
  'POST register/precheck': 'c2FsdA==',
  'POST register/mobile': signIn,
  'POST register/email': signIn,
  'POST register/verify': 'c2FsdA==',
  'POST captcha/get': new ResponseVariants({ ...puzzle, secretKey: '0123456789abcdef' }, puzzle),
  'GET verify/code/key': { key: 'picture-code' },
  'POST auth/verify/check-code': { ticket: 'a-ticket' },

  'GET user': {
    uid: 1,
    nickname: 'Amina Rahman',
    avatar: '/pictures/people/1.jpg',
    phone: '123456789',
    phoneCode: '60',
    email: 'amina@example.com',
    isComplete: true,
    integral: 320,
    nowMoney: 56.5,
    brokeragePrice: 12.3,
    experience: 300,
    couponCount: 2,
    collectCount: 3,
    fansCount: 4,
    postCount: 5,
    isPromoter: true,
    businessType: 'WHOLESALER',
    rechargeSwitch: true,
  },
  'GET user/basic': { nickname: '◆ Yusuf', avatar: '/pictures/people/2.jpg', lang: 'ms-MY', country: 'MY', gender: 1 },
  'GET user/menu': {
    routine_my_menus: [
      { name: '◆ My wallet', pic: '/pictures/icons/wallet.svg', url: '/pages/users/user_money/index' },
    ],
    routine_my_banner: [{ pic: '/pictures/food/bento-box-1.jpg', url: 'tesmira.example/summer' }],
  },
  'GET user/service/list': [{ uid: 900, nickname: 'Support', avatar: '/pictures/people/3.jpg' }],
  'GET user/invite': { currentIntegral: 400, invitedCount: 2, maxInviteCount: 10, inviteCode: 'AMINA8' },
  'POST user/invite/bind': new ResponseVariants('You and your friend get 10 points', ''),
  'GET user/spread/banner': [{ pic: '/pictures/food/bento-box-2.jpg' }],
  'POST link/create': { shortUrl: 'https://t.example/a1' },

  'GET index': {
    banner: [{ pic: '/pictures/food/bento-box-3.jpg', url: '/pages/goods_list/index' }],
    menus: [
      {
        name: '◆ Restaurants',
        pic: '/pictures/icons/food.svg',
        url: '/pages/restaurants/restaurant_list/index?cateId=1',
      },
    ],
  },
  'GET public/kefu/config': { yzfUrl: 'https://help.example/chat' },
  'GET public/country/list': [
    {
      countryName: 'Malaysia',
      countryCode: 'MY',
      countryLocalName: 'مليسيا',
      phoneCode: '60',
      flagUrl: '/static/flags/my.png',
    },
    { countryName: 'Türkiye', countryCode: 'TR', phoneCode: '90', flagUrl: '/static/flags/tr.png' },
  ],
  'GET public/version/check': {
    latestVersionCode: '100600',
    latestVersion: '1.6.0',
    updateDescription: null,
    downloadUrl: 'https://tesmira.example/get',
    officialWebsiteUrl: 'https://tesmira.example',
    releaseDate: '2027-01-02',
    forceUpdate: false,
  },

  'GET public/agreement': {
    title: '◆ Terms of Use',
    version: '1.0',
    publishTime: 1_798_000_000_000,
    content: '<p>◆ Be kind.</p>',
  },
  'GET agreement': {
    title: '◆ Agreement for Buyers',
    version: '1.0',
    publishTime: '2027-01-02',
    content: '<p>◆ Pay in time.</p>',
    signatureDate: '2027-01-31',
  },
  'GET public/privacy-policy': '<p>◆ We keep little.</p>',
  'GET public/terms-use': '<p>◆ Use it well.</p>',

  'GET message/list': [
    {
      id: 7001,
      userId: 101,
      nickname: '◆ Yusuf Demir',
      avatar: '/pictures/people/2.jpg',
      source: 'TRADE',
      content: '◆ When can you ship?',
      time: 1_798_000_000_000,
      unread: 2,
      messageId: 1,
      sessionId: 7001,
      type: 'text',
      status: 'UNREAD',
    },
    { id: '7002', userId: '102', source: 'SYSTEM', createTime: 1_797_000_000_000 },
  ],
  'GET message/detail/list': [
    {
      id: 2,
      userId: 101,
      nickname: 'Yusuf Demir',
      avatar: '/pictures/people/2.jpg',
      content: '◆ When can you ship?',
      translated: 'Bila boleh dihantar?',
      time: 1_798_000_000_000,
      status: 'READ',
    },
    { id: 1, userId: 1, content: '◆ Good morning', createTime: 1_797_999_000_000 },
  ],
  'POST message/send': { id: 3, status: 'SENT' },
}
