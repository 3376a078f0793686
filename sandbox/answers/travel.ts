import type { TravelProduct } from '../../src/api/travel'
import { open, pageOf, type Feature } from '../world'

const products: TravelProduct[] = [
  { id: 1, productCode: 'IST7D6N', title: 'Istanbul and Cappadocia, from mosque to balloon', cityName: 'Istanbul', images: ['/pictures/place/mosque-1.svg'] },
  { id: 2, productCode: 'XIY5D4N', title: 'Silk Road tables: Xi’an and Lanzhou', cityName: 'Xi’an', images: ['/pictures/place/camel-2.svg'] },
  { id: 3, productCode: 'KUL4D3N', title: 'Malaysia for families: KL and Langkawi', cityName: 'Kuala Lumpur', images: ['/pictures/place/beach-with-umbrella-3.svg'] },
  { id: 4, productCode: 'SJJ6D5N', title: 'Sarajevo, Mostar and the green hills', cityName: 'Sarajevo', images: ['/pictures/place/snow-capped-mountain-4.svg'] },
]

const travel: Feature = () => ({
  'GET travel/product/list': open(call => pageOf(products, { ...call, query: { ...call.query, page: call.query.current ?? '1' } }).list),
})

export default travel
