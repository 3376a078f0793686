/*
 * Parses a small table of stores anew on each call and returns it in the requested language. Each
 * row is cut into fields, its two groups of three translations are resolved, and the distance to
 * the caller is worked out where possible. Sorting by that distance comes last.
 */
import type { PickUpStore } from '../src/api/store'
import { getDistanceKm } from './cities'
import { getDrawingUrl } from './drawings'
import { translate, parseTranslations } from './texts'

/** Each row: name | phone | position | place | street */
const ROWS = `
Tesmira KLCC | +60321661234 | 3.1579 101.7116 | Kuala Lumpur | كوالالمبور | 吉隆坡 | Suria Mall, level 2 | مركز سوريا، الطابق 2 | 阳光广场 2 楼
Tesmira Kampung Baru | +60326920088 | 3.1681 101.7040 | Kuala Lumpur | كوالالمبور | 吉隆坡 | 44 Jalan Raja Muda Musa | 44 شارع راجا مودا موسى | 拉惹慕达慕沙路 44 号
Tesmira Shah Alam | +60355101177 | 3.0738 101.5183 | Shah Alam | شاه علم | 莎阿南 | 9 Persiaran Masjid | 9 جادة المسجد | 清真寺大道 9 号
Tesmira George Town | | 5.4141 100.3288 | George Town | جورج تاون | 乔治市 | 21 Lebuh Acheh | 21 شارع آتشيه | 打石街 21 号`

/** Returns the stores for pickup, nearest first if the position is known. */
export function getPickUpStores(language: string, query: Record<string, string>): PickUpStore[] {
  // Query values are strings, so a coordinate of "0" still counts as given. One coordinate alone
  // is ignored.
  const position =
    query.latitude && query.longitude
      ? { latitude: Number(query.latitude), longitude: Number(query.longitude) }
      : undefined
  return ROWS.trim()
    .split('\n')
    .map((row, index) => {
      const [name = '', phone, coordinates = '', ...texts] = row.split('|').map(part => part.trim())
      const [latitude = 0, longitude = 0] = coordinates.split(' ').map(Number)
      const [address, detailedAddress] = [texts.slice(0, 3), texts.slice(3)].map(group =>
        translate(parseTranslations(group.join('|')), language),
      )
      // Metres: 1.234 km becomes 1234. Without a position every distance is 0, and the stable sort
      // keeps the table's order.
      const distance = position ? Math.round(getDistanceKm(position, { latitude, longitude }) * 1000) : 0
      // The id is the row's place in the table, set before sorting, so it doesn't depend on the
      // caller's position.
      return {
        id: index + 1,
        name,
        phone: phone || undefined,
        address,
        detailedAddress,
        image: getDrawingUrl('logos/store'),
        latitude,
        longitude,
        distance,
      }
    })
    .sort((a, b) => a.distance - b.distance)
}
