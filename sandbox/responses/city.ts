/*
 * Turns a fixed table of provinces into the nested tree of names that the city picker requests,
 * open to guests. The tree is built once on loading and is the same for each language.
 */
import { allowGuests, type Feature } from '../world'

/** Provinces with their cities and districts. */
const REGIONS = {
  'Kuala Lumpur': { 'Kuala Lumpur': ['Bukit Bintang', 'Kampung Baru', 'Bangsar', 'Cheras'] },
  Selangor: {
    'Shah Alam': ['Seksyen 7', 'Seksyen 13', 'Setia Alam'],
    'Petaling Jaya': ['Damansara', 'Kelana Jaya'],
    Klang: ['Port Klang', 'Bandar Botanic'],
  },
  Penang: { 'George Town': ['Tanjung Tokong', 'Pulau Tikus'], Butterworth: ['Bagan Ajam', 'Raja Uda'] },
  宁夏: { 银川: ['兴庆区', '金凤区', '西夏区'], 吴忠: ['利通区', '红寺堡区'] },
  陕西: { 西安: ['莲湖区', '碑林区', '雁塔区'] },
} satisfies Record<string, Record<string, string[]>>

/**
 * Ids follow from the positions: Klang is the third city of the second province, so 100 * 2 + 2 =
 * 202. Reordering REGIONS changes them.
 */
const tree = Object.entries(REGIONS).map(([name, cities], province) => ({
  name,
  child: Object.entries(cities).map(([city, districts], index) => ({
    name: city,
    cityId: 100 * (province + 1) + index,
    child: districts.map(district => ({ name: district })),
  })),
}))

const city: Feature = () => ({
  'GET public/city/tree': allowGuests(() => tree),
})

export default city
