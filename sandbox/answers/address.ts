import { pageOf, type Feature } from '../world'

const ADDRESSES = [
  { id: 1, realName: 'Amina Rahman', phone: '+60123456789', province: 'Kuala Lumpur', city: 'Bukit Bintang', district: '50450', detail: '18-3 Jalan Ampang', isDefault: true },
  { id: 2, realName: 'مريم عبد الرحمن', phone: '+971501234567', province: 'دبي', city: 'ديرة', district: '', detail: 'شارع الرقة 12، شقة 304', isDefault: false },
  { id: 3, realName: '李明', phone: '13800138000', province: '陕西省', city: '西安市', district: '莲湖区', detail: '北院门街 86 号', isDefault: false },
]

const address: Feature = () => ({
  'GET address/list': call => pageOf(call.uid === 1 ? ADDRESSES : [], call),
})

export default address
