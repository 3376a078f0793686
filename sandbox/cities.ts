/*
 * Parses a table of cities into records when the module loads, and estimates the distance between
 * two positions. Coordinates become numbers during parsing because the distance formula calculates
 * with them. The formula takes any two objects with a latitude and longitude, not just cities.
 */
import { parseTranslations } from './texts'

/** name in English, Arabic and Chinese; local name; country; position; currency; time zone */
const rows = `
2 | Kuala Lumpur | كوالالمبور | 吉隆坡 | Kuala Lumpur | MY | 3.139 | 101.6869 | RM | Asia/Kuala_Lumpur
3 | Istanbul | إسطنبول | 伊斯坦布尔 | İstanbul | TR | 41.0082 | 28.9784 | ₺ | Europe/Istanbul
4 | Dubai | دبي | 迪拜 | دبي | AE | 25.2048 | 55.2708 | AED | Asia/Dubai
5 | Xi'an | شيآن | 西安 | 西安 | CN | 34.3416 | 108.9398 | ¥ | Asia/Shanghai
6 | Jakarta | جاكرتا | 雅加达 | Jakarta | ID | -6.2088 | 106.8456 | Rp | Asia/Jakarta
7 | London | لندن | 伦敦 | London | GB | 51.5072 | -0.1276 | £ | Europe/London
8 | Singapore | سنغافورة | 新加坡 | Singapura | SG | 1.3521 | 103.8198 | S$ | Asia/Singapore
9 | Penang | بينانغ | 槟城 | Pulau Pinang | MY | 5.4141 | 100.3288 | RM | Asia/Kuala_Lumpur
10 | Beijing | بكين | 北京 | 北京 | CN | 39.9042 | 116.4074 | ¥ | Asia/Shanghai
11 | Guangzhou | غوانزو | 广州 | 广州 | CN | 23.1291 | 113.2644 | ¥ | Asia/Shanghai
12 | Cairo | القاهرة | 开罗 | القاهرة | EG | 30.0444 | 31.2357 | E£ | Africa/Cairo
13 | Makkah | مكة المكرمة | 麦加 | مكة المكرمة | SA | 21.3891 | 39.8579 | SAR | Asia/Riyadh
14 | Madinah | المدينة المنورة | 麦地那 | المدينة المنورة | SA | 24.5247 | 39.5692 | SAR | Asia/Riyadh
15 | Doha | الدوحة | 多哈 | الدوحة | QA | 25.2854 | 51.531 | QR | Asia/Qatar
16 | Marrakesh | مراكش | 马拉喀什 | مراكش | MA | 31.6295 | -7.9811 | DH | Africa/Casablanca
17 | Bangkok | بانكوك | 曼谷 | กรุงเทพฯ | TH | 13.7563 | 100.5018 | ฿ | Asia/Bangkok
18 | Tokyo | طوكيو | 东京 | 東京 | JP | 35.6762 | 139.6503 | ¥ | Asia/Tokyo
19 | Sarajevo | سراييفو | 萨拉热窝 | Sarajevo | BA | 43.8563 | 18.4131 | KM | Europe/Sarajevo
20 | Lahore | لاهور | 拉合尔 | لاہور | PK | 31.5204 | 74.3587 | Rs | Asia/Karachi
21 | Yogyakarta | يوغياكارتا | 日惹 | Yogyakarta | ID | -7.7956 | 110.3695 | Rp | Asia/Jakarta`

export const cities = rows
  .trim()
  .split('\n')
  .map(row => {
    // The separator includes its spaces, so an empty column would shift the ones after it. In a
    // row that ends early, the defaults give empty text, but missing coordinates become NaN.
    const [id, en, ar, zh, local = '', country = '', latitude, longitude, currency = '', timeZone = ''] =
      row.split(' | ')
    return {
      id: Number(id),
      name: parseTranslations(`${en} | ${ar} | ${zh}`),
      local,
      country,
      latitude: Number(latitude),
      longitude: Number(longitude),
      currency,
      timeZone,
    }
  })

/**
 * Derived from the parsed objects, so a field added above becomes part of the type as well.
 */
export type City = (typeof cities)[number]

/** Returns the approximate distance in kilometres. */
export function getDistanceKm(a: { latitude: number; longitude: number }, b: { latitude: number; longitude: number }) {
  // A degree of longitude gets shorter towards the poles, so the difference is scaled by the
  // cosine of the mean latitude, in radians as Math.cos expects.
  const across = (a.longitude - b.longitude) * Math.cos(((a.latitude + b.latitude) / 2) * (Math.PI / 180))
  // Counts 111 km per degree. Kuala Lumpur to Singapore: 1.787 degrees of latitude and 2.131
  // scaled degrees of longitude give 2.781 degrees, about 309 km.
  return 111 * Math.hypot(a.latitude - b.latitude, across)
}
