/** A user's shipping address. */
export interface Address {
  id: number
  uid: number
  realName: string
  phone: string
  province: string
  city: string
  district: string
  cityId: number
  detail: string
  isDefault: boolean
}

/**
 * Builds new objects on each call, so a change to one list doesn't reach another. All three belong
 * to uid 1 and only the first is the default. The second has an empty district, and the last two
 * have cityId 0, so readers must cope with both.
 */
export const createSampleAddresses = (): Address[] => [
  {
    id: 1,
    uid: 1,
    realName: 'Amina Rahman',
    phone: '+60123456789',
    province: 'Kuala Lumpur',
    city: 'Bukit Bintang',
    district: '50450',
    cityId: 100,
    detail: '18-3 Jalan Ampang',
    isDefault: true,
  },
  {
    id: 2,
    uid: 1,
    realName: 'مريم عبد الرحمن',
    phone: '+971501234567',
    province: 'دبي',
    city: 'ديرة',
    district: '',
    cityId: 0,
    detail: 'شارع الرقة 12، شقة 304',
    isDefault: false,
  },
  {
    id: 3,
    uid: 1,
    realName: '李明',
    phone: '13800138000',
    province: '陕西省',
    city: '西安市',
    district: '莲湖区',
    cityId: 0,
    detail: '北院门街 86 号',
    isDefault: false,
  },
]
