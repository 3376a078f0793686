import type { UserRecord } from '../src/api/user'

/** A sample account: what the app reads of it, and what only the backend knows. */
export interface Person {
  record: UserRecord & { uid: number }
  password: string
}

/** The account that `npm start` tells of. */
export const SAMPLE = { phoneCode: '60', phone: '123456789', email: 'amina@tesmira.example', password: 'Halal2024' }

export const samplePeople = (): Person[] => [
  {
    password: SAMPLE.password,
    record: {
      uid: 1,
      nickname: 'Amina Rahman',
      avatar: '/pictures/person/Amina.svg',
      phone: SAMPLE.phone,
      phoneCode: SAMPLE.phoneCode,
      email: SAMPLE.email,
      isComplete: true,
      integral: 1280,
      nowMoney: 56.5,
      brokeragePrice: 12,
      experience: 340,
      couponCount: 3,
      collectCount: 5,
      fansCount: 42,
      followingCount: 18,
      likeCount: 127,
      signature: 'Always looking for the next good biryani.',
      isPromoter: true,
      businessType: 'BUYER',
      rechargeSwitch: true,
    },
  },
  {
    password: 'Halal2024',
    record: { uid: 2, nickname: '李明', avatar: '', phone: '13800138000', phoneCode: '86', email: '', isComplete: false, integral: 0, nowMoney: 0 },
  },
]
