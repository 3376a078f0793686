import type { PickUpStore } from '../src/api/store'
import { say, texts } from './texts'

/** Name | phone | place | street */
const ROWS = `
Tesmira KLCC | +60321661234 | Kuala Lumpur | كوالالمبور | 吉隆坡 | Suria Mall, level 2 | مركز سوريا، الطابق 2 | 阳光广场 2 楼
Tesmira Kampung Baru | +60326920088 | Kuala Lumpur | كوالالمبور | 吉隆坡 | 44 Jalan Raja Muda Musa | 44 شارع راجا مودا موسى | 拉惹慕达慕沙路 44 号
Tesmira Shah Alam | +60355101177 | Shah Alam | شاه علم | 莎阿南 | 9 Persiaran Masjid | 9 جادة المسجد | 清真寺大道 9 号`

/** Where orders can be picked up. */
export const pickUpStores = (language: string): PickUpStore[] =>
  ROWS.trim()
    .split('\n')
    .map((row, index) => {
      const [name = '', phone, ...words] = row.split('|').map(part => part.trim())
      const [address, detailedAddress] = [words.slice(0, 3), words.slice(3)].map(group => say(texts(group.join('|')), language))
      return { id: index + 1, name, phone, address, detailedAddress }
    })
