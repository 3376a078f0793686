import { ResponseVariants } from './responseVariants'

const FOUND = {
  code: 'pork-gelatin',
  ingredientCode: 'pork-gelatin',
  origin: '豚ゼラチン',
  translate: '◆ Pork gelatin',
  type: 'animal',
  source: 'Made from pig skin',
  halalStatus: 'HARAM',
  reason: 'From pigs',
  color: '#F8D7DA',
}

/** Package scans and photo recognition. */
export default {
  'GET v4/product/scan/list': [
    {
      taskId: 't1',
      status: 'SUCCEED',
      progress: 100,
      productId: 'gummies',
      image: '/pictures/food/rice-ball-1.jpg',
      originName: 'いちごグミ',
      translateName: 'Strawberry gummies',
      certList: 'HALAL',
      scanDate: '2027-01-02 10:00:00',
      createTime: '2027-01-01 10:00:00',
      failReason: '',
      errorMessage: '',
      scanCount: 2,
      result: { id: 'gummies' },
      resultId: 'gummies',
    },
    { taskId: 't2' },
  ],
  'GET v4/product/scan/task/status': {
    taskId: 't1',
    status: 'COMPLETED',
    progress: 100,
    productId: 'gummies',
    errorMessage: '',
    result: { id: 'gummies', errorMessage: '' },
  },
  'GET v4/product/detail': new ResponseVariants(
    {
      id: 'gummies',
      image: '/pictures/food/rice-ball-1.jpg',
      status: 'IN_REVIEW',
      original: {
        productName: '◆ いちごグミ',
        brandName: 'Okashi',
        manufacturer: 'Okashi K.K.',
        barcode: '4901234567894',
      },
      translated: {
        productName: '◆ Strawberry gummies',
        brandName: 'Okashi',
        manufacturer: 'Okashi Ltd.',
        barcode: '4901234567894',
      },
      ingredientIs: [FOUND, { halalStatus: 'SUSPECT', origin: '◆ 香料' }],
      nutrition: { nutritionFacts: [{ name: 'protein', value: '5.1g', unit: 'g', nutritionPercent: '8' }] },
      showTranslated: true,
      firstScanTime: '2027-01-01 10:00:00',
      auditStatus: 'NONE',
      auditTime: null,
      lang: 'ja',
    },
    {
      id: 'gummies',
      status: 'IN_REVIEW',
      original: { productName: '◆ いちごグミ' },
      ingredientIs: [{ origin: '◆ 香料' }],
    },
  ),
  'GET v4/product/ingredient/detail': new ResponseVariants(
    {
      ingredientName: '◆ 豚ゼラチン',
      translatedName: '◆ Pork gelatin',
      halalStatus: 'HARAM',
      manuallyReviewed: null,
      shortReason: 'Made from pig skin',
      longReason: '◆ Gelatin is boiled out of skin and bones.',
      language: 'en',
      sourceColor: '#F44336',
      sourceCategory: 'ANIMAL',
      processingMethod: 'EXTRACTION',
      ingredientFunction: 'STABILIZER_THICKENER',
      isGmo: null,
      isOrganic: null,
      alcoholContent: 0,
      healthLevel: 3,
      healthLevelDesc: '',
      calorieLevel: 2,
      nutrientLevel: 1,
      processingLevel: 5,
      allergenRiskLevel: 0,
      nutritionNote: '◆ Rich in protein',
      productionMethodDesc: '◆ Boiled, filtered, dried.',
    },
    { ingredientName: '◆ 豚ゼラチン' },
  ),
  'POST product/scan/delete': true,
  'POST v4/product/scan': new ResponseVariants(
    { taskId: 't3' },
    { id: 't3' },
    { result: { taskId: 't3' } },
    { scanId: 't3' },
  ),
  'POST halal/v2/analyze': {
    original: { productName: 'いちごグミ' },
    translated: { productName: 'Strawberry gummies' },
    ingredientItems: [
      { origin: '豚ゼラチン', translate: 'Pork gelatin', halalStatus: 'HARAM', reason: 'From pigs' },
      { origin: '砂糖' },
    ],
  },
  'POST halal/restaurant/identify': {
    ingredient: JSON.stringify({
      restaurantNameOriginal: 'Dapur Nur',
      restaurantNameTranslated: 'Nur Kitchen',
      cuisineType: 'Malay',
      isHalal: true,
    }),
  },
  'POST halal/menu/translate': {
    ingredient: JSON.stringify({
      menuItems: [
        { dishName: 'Nasi lemak', cookingMethod: 'Steamed', ingredients: 'Rice, coconut', isHalal: true },
        { dishName: 'Soup' },
      ],
    }),
  },
  'GET scan/history/list': {
    list: [
      {
        id: 'h1',
        productImage: '/pictures/food/rice-ball-2.jpg',
        reportJson: JSON.stringify({
          productName: '◆ Prawn crackers',
          ingredient: 'Prawns',
          isHalal: 1,
          DeepSeekEvaluation: { halalScore: 95, recommendation: 'Enjoy' },
        }),
      },
      { id: 'h2', productName: '◆ Crisps' },
    ],
  },
}
