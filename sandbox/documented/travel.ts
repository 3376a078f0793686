import { ResponseVariants } from './responseVariants'

const tour = {
  id: 1,
  productCode: 'MY5D4N',
  title: '◆ Five days in Malacca',
  subtitle: 'By the river',
  cityName: 'Malacca',
  days: 5,
  nights: 4,
  price: 199,
  originalPrice: 249,
  currency: 'USD',
  currencySymbol: '$',
  productType: 'IND',
  images: ['/pictures/food/curry-rice-14.jpg'],
  tags: ['River'],
  languages: ['en', 'ar'],
  favorite: true,
  userId: 103,
  bookingStatus: 'ENABLED',
}

/** Tours and travel content. */
export default {
  'GET travel/product/list': [
    tour,
    { productId: 2, productName: '◆ Langkawi by boat', imageList: ['/pictures/food/curry-rice-15.jpg'] },
    { id: 3, title: '◆ Penang on foot', image: '/pictures/food/curry-rice-16.jpg' },
  ],
  'GET travel/product/detail': new ResponseVariants(
    {
      ...tour,
      highlights: [{ icon: 'mosque', title: '◆ The floating mosque', desc: 'At sunset' }, {}],
      itinerary: [
        {
          title: '◆ Arrival',
          desc: 'A walk by the river',
          attractions: [{ name: 'The old town', duration: '2 h' }],
          meals: [{ type: 'dinner', restaurant: 'Nur Kitchen', cuisine: 'Malay' }],
        },
        { title: '◆ The hill' },
      ],
      cost: { include: ['◆ Breakfast'], exclude: ['◆ Flights'] },
      notices: ['◆ Bring a hat'],
    },
    { id: 1, title: '◆ Five days in Malacca' },
  ),
  'POST orders/tour-booking': new ResponseVariants(
    { orderId: 70020, orderNumber: 'TB-70020' },
    { id: 70020 },
    { order_id: 70020 },
  ),

  'GET content/list': [
    {
      contentId: 1,
      title: '◆ Prayer rooms in Osaka',
      logo: 'iurl://guide/osaka.jpg',
      summary: '◆ Where to find them',
      tags: ['Osaka'],
      original: 'Y',
      attributes: ['hot'],
      contentType: 'article',
      link: '/guide/osaka',
      publishTime: '2027-01-02',
      createTime: '2027-01-01',
    },
    { contentId: '2', title: '◆ A day in Fez', link: 'guide/fez', createTime: 1_798_000_000_000 },
  ],
}
