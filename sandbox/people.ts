import { pbkdf2Sync } from 'node:crypto'
import type { UserRecord } from '../src/api/user'
import { generateSalt } from '../src/utils/form/password'

/** A sample account, with its public record and internal data. */
export interface Person {
  record: UserRecord & { uid: number }
  /** Salt and hash of the password; the password itself is not stored. */
  salt: string
  password: string
  /** The code with which this person invites others. */
  inviteCode: string
  /** The id of the user who invited this person. */
  referrer?: number
}

/** Hashes a password in the same way as the app. */
export const hashPassword = (password: string, salt: string) =>
  pbkdf2Sync(password, salt, 10_000, 32, 'sha256').toString('base64').replace('=', '')

export function createPasswordFields(password: string) {
  const salt = generateSalt()
  return { salt, password: hashPassword(password, salt) }
}

/** The account that `npm start` prints. */
export const SAMPLE_ACCOUNT = {
  phoneCode: '60',
  phone: '123456789',
  email: 'amina@tesmira.example',
  password: 'Halal2024',
}

export const createSamplePeople = (): Person[] => [
  {
    ...createPasswordFields(SAMPLE_ACCOUNT.password),
    inviteCode: 'AMINA8',
    record: {
      uid: 1,
      nickname: 'Amina Rahman',
      avatar: '/pictures/person/woman-with-headscarf-medium.jpg',
      phone: SAMPLE_ACCOUNT.phone,
      phoneCode: SAMPLE_ACCOUNT.phoneCode,
      email: SAMPLE_ACCOUNT.email,
      isComplete: true,
      integral: 1280,
      nowMoney: 56.5,
      brokeragePrice: 12,
      experience: 340,
      couponCount: 3,
      collectCount: 11,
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
    ...createPasswordFields('Halal2024'),
    inviteCode: 'LIMING',
    record: {
      uid: 2,
      nickname: '李明',
      avatar: '',
      phone: '13800138000',
      phoneCode: '86',
      email: '',
      isComplete: false,
      integral: 0,
      nowMoney: 0,
    },
  },
]
