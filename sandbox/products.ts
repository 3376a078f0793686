/*
 * Parses a text table of food packages into `products` when the module is loaded, and offers
 * helpers that turn a product into a picture address and into rows for display. Each package
 * refers to shared `Ingredient` objects by code and adds only the wording printed on it, so names,
 * status and other details of an ingredient come from one place. The separators are nested: an
 * empty line between packages, a line break between their four parts, then " / " or ", " and
 * finally " | ", " = " or a space. Text in the table must not contain a separator used at its own
 * level.
 */
import { ingredients, type Ingredient } from './ingredients'
import { translate, parseTranslations, type TranslatedText } from './texts'

/**
 * A food package known to the sandbox, with its printed texts. The drawing of the package has the same name as `id`.
 */
export interface Product {
  id: string
  /** The printed language. */
  language: string
  /**
   * The product's name in the language of the package, such as "いちごグミ" for `gummies`; `name` holds
   * the translations for users instead.
   */
  printed: string
  name: TranslatedText
  /** The name as printed, and in Latin letters. */
  brand: [string, string]
  /**
   * Same pair as `brand`. Both elements are equal if the table gives one form only, as for "Hacı
   * Nuri Şekerleme".
   */
  manufacturer: [string, string]
  /**
   * Kept as text because a number would lose a leading zero, as in "0712345678904" of
   * `protein-bar`.
   */
  barcode: string
  certificates: string[]
  nutrition: { name: string; value: number; unit: string; nutritionPercent: number }[]
  ingredients: { ingredient: Ingredient; printed: string }[]
}

/**
 * Splits "もぐもぐ = Mogumogu" into the printed and the Latin form. Without " = ", `latin` falls back
 * to `printed`, which works because defaults are evaluated from left to right: "Kornfeld" gives
 * "Kornfeld" twice. The fallback applies only to a missing part, not to an empty one.
 */
const parsePrintedText = (text: string): [string, string] => {
  const [printed = '', latin = printed] = text.split(' = ')
  return [printed, latin]
}

/**
 * Id, language, print and name; brand, manufacturer, barcode and certificates; nutrition as "name amount unit percent";
 * ingredients as "code print".
 */
const packages = `
gummies / ja / いちごグミ / Strawberry Gummies | حلوى جيلاتينية بالفراولة | 草莓软糖
もぐもぐ = Mogumogu / もぐもぐ製菓 = Mogumogu Seika / 4901234567894 / HACCP
carbohydrate 78 g 26, energy_kj 1420 kJ 17, vitamin_c 12.5 mg 12.5, protein 6 g 10, sodium 60 mg 3
starch-syrup 水あめ, sugar 砂糖, pork-gelatin ゼラチン（豚由来）, strawberry-juice いちご果汁, citric-acid 酸味料, flavouring 香料, emulsifier 乳化剤, cochineal コチニール, vitamin-c ビタミンC

lokum / tr / Güllü Lokum / Rose Turkish Delight | راحة الحلقوم بالورد | 玫瑰土耳其软糖
Hacı Nuri / Hacı Nuri Şekerleme / 8690123456785 / HALAL ISO22000 HACCP
carbohydrate 88 g 29, energy_kj 1510 kJ 18, sugar 74 g 41, sodium 20 mg 1
sugar Şeker, water Su, corn-starch Mısır nişastası, rose-water Gül suyu, citric-acid Asitlik düzenleyici (sitrik asit), pistachios Antep fıstığı

biscuits / ms / Biskut Kelapa / Coconut Biscuits | بسكويت جوز الهند | 椰子饼干
Seri Pagi / Seri Pagi Makanan Sdn. Bhd. / 9556123456780 / HALAL
energy_kj 2050 kJ 24, fat 23 g 38, carbohydrate 64 g 21, protein 7 g 12, sodium 280 mg 14
wheat-flour Tepung gandum, sugar Gula, palm-oil Minyak sawit, coconut Kelapa parut, milk-powder Susu tepung, baking-soda Natrium bikarbonat, salt Garam, soy-lecithin Lesitin soya

noodles / vi / Mì Cay / Spicy Noodles | نودلز حارة | 辣味方便面
Hảo Vị / Công ty Thực phẩm Hảo Vị = Hao Vi Foods / 8934567890123 / ISO22000 HACCP
energy_kj 1880 kJ 22, sodium 1640 mg 82, fat 17 g 28, carbohydrate 62 g 21, protein 9 g 15
wheat-flour Bột mì, palm-oil Dầu cọ, dried-shrimp Tôm khô, chilli Ớt, garlic Tỏi, fish-sauce Nước mắm, msg Chất điều vị (621), pork-extract Chiết xuất thịt heo, seasoning Bột gia vị, salt Muối

honey / ru / Мёд / Honey | عسل | 蜂蜜
Алтай = Altai / Пасека «Алтай» = Altai Apiary / 4601234567893 / ORGANIC
carbohydrate 81 g 27, energy_kj 1360 kJ 16
honey Мёд натуральный цветочный

shrimp-chips / zh / 鲜虾片 / Shrimp Chips | رقائق الروبيان | 鲜虾片
海味鲜 = Haiweixian / 海味鲜食品有限公司 = Haiweixian Foods / 6901234567892 / HALAL_CERTIFIED SC11234567890123
energy_kj 2100 kJ 25, fat 26 g 43, carbohydrate 60 g 20, sodium 760 mg 38, protein 5 g 8
tapioca-starch 木薯淀粉, shrimp 虾, palm-oil 棕榈油, sugar 白砂糖, salt 食用盐, msg 谷氨酸钠, baking-soda 碳酸氢钠

chocolate / fr / Noir 70% / Dark Chocolate 70% | شوكولاتة داكنة 70% | 70%黑巧克力
Maison Lune / Maison Lune Chocolatiers / 3760123456789 / ORGANIC VEGETARIAN
energy_kj 2380 kJ 28, fat 42 g 70, saturated_fat 25 g 125, carbohydrate 33 g 11, sugar 28 g 16, iron 8 mg 53, protein 9 g 15
cocoa-mass Pâte de cacao, sugar Sucre, cocoa-butter Beurre de cacao, soy-lecithin Émulsifiant : lécithine de soja, vanillin Vanilline

choco-cake / ko / 초코 케이크 / Chocolate Marshmallow Cake | كعكة الشوكولاتة بالمارشميلو | 巧克力棉花糖蛋糕
달달 = Daldal / 달달제과 = Daldal Confectionery / 8801234567893 / HACCP
energy_kj 1790 kJ 21, fat 16 g 27, carbohydrate 68 g 23, protein 4 g 7, sodium 190 mg 10
wheat-flour 밀가루, sugar 설탕, shortening 쇼트닝, starch-syrup 물엿, cocoa-powder 코코아분말, pork-gelatin 젤라틴(돼지), egg 계란, glycerin 글리세린, emulsifier 유화제, alcohol 주정, flavouring 합성향료

seaweed / ko / 김 스낵 / Seaweed Snack | وجبة خفيفة من الأعشاب البحرية | 海苔零食
푸른바다 = Pureun Bada / 푸른바다식품 = Pureun Bada Foods / 8809876543210 / HALAL HACCP
energy_kj 2260 kJ 27, fat 40 g 67, protein 20 g 33, fiber 18 g 72, sodium 900 mg 45
seaweed 김, sunflower-oil 해바라기유, sesame-oil 참기름, salt 천일염

chilli-jam / th / น้ำพริกเผา / Roasted Chilli Jam | معجون الفلفل المحمص | 泰式烤辣椒酱
บ้านสวน = Baan Suan / บริษัท บ้านสวนอาหาร จำกัด = Baan Suan Foods / 8851234567891 / HALAL
energy_kj 1650 kJ 20, fat 24 g 40, carbohydrate 38 g 13, sodium 1200 mg 60, vitamin_a 90 mcg 11
chilli พริกแห้ง, onion หอมแดง, garlic กระเทียม, palm-sugar น้ำตาลปี๊บ, tamarind น้ำมะขามเปียก, dried-shrimp กุ้งแห้ง, fish-sauce น้ำปลา, palm-oil น้ำมันปาล์ม

rum-balls / de / Rumkugeln / Rum Balls | كرات الرم | 朗姆酒巧克力球
Kornfeld / Kornfeld Süßwaren GmbH / 4012345678901 / VEGETARIAN
energy_kj 1930 kJ 23, fat 21 g 35, carbohydrate 56 g 19, sugar 50 g 28, protein 5 g 8
sugar Zucker, cocoa-butter Kakaobutter, rum Rum (8 %), glycerin Feuchthaltemittel: Glycerin, butter Butter, cocoa-powder Kakaopulver, shellac Überzugsmittel: Schellack, flavouring Aroma

yoghurt / fr / Yaourt aux fraises / Strawberry Yoghurt | زبادي بالفراولة | 草莓酸奶
Pré Vert / Laiterie du Pré Vert / 3250123456786 / GLUTEN_FREE
energy_kj 390 kJ 5, calcium 120 mg 15, protein 4 g 7, carbohydrate 14 g 5, fat 3 g 5
milk Lait entier, sugar Sucre, strawberries Fraises, beef-gelatin Gélatine de bœuf, cultures Ferments lactiques, carotene Colorant : bêta-carotène, flavouring Arôme

maamoul / ar / معمول بالتمر / Date Maamoul | معمول بالتمر | 椰枣酥饼
بيت الكرم = Bayt Al Karam / مخابز بيت الكرم = Bayt Al Karam Bakeries / 6281234567890 / HALAL ISO22000
energy_kj 1820 kJ 22, carbohydrate 62 g 21, fat 17 g 28, fiber 5 g 20, protein 6 g 10
wheat-flour دقيق القمح, dates تمر, butter زبدة, sugar سكر, milk-powder حليب مجفف, rose-water ماء الورد

soy-sauce / id / Kecap Manis / Sweet Soy Sauce | صلصة الصويا الحلوة | 甜酱油
Cap Melati / PT Melati Rasa Nusantara / 8991234567898 / HALAL HACCP
carbohydrate 62 g 21, energy_kj 1080 kJ 13, sodium 1900 mg 95, protein 3 g 5
palm-sugar Gula merah, soybeans Kedelai, water Air, salt Garam, caramel Pewarna karamel, sorbate Pengawet kalium sorbat

tomato-soup / en / Tomato Soup / Tomato Soup | حساء الطماطم | 番茄汤
Green Hill / Green Hill Kitchens Ltd. / 5012345678900 / VEGETARIAN GLUTEN_FREE
sodium 380 mg 19, vitamin_c 9 mg 9, energy_kj 210 kJ 2.5, carbohydrate 7 g 2, sugar 5 g 3
tomatoes Tomatoes (89%), water Water, onion Onion, sugar Sugar, thickener Modified thickener, salt Salt, black-pepper Black pepper, spices Spices

miso-soup / ja / みそ汁 / Instant Miso Soup | حساء الميسو الفوري | 速食味噌汤
朝のわん = Asa no Wan / 朝のわん食品 = Asa no Wan Foods / 4909876543213 / HACCP
sodium 2900 mg 145, energy_kj 700 kJ 8, protein 10 g 17, carbohydrate 22 g 7
miso 米みそ, bonito かつお節粉末, seaweed わかめ, yeast-extract 酵母エキス, cooking-wine 料理酒, alcohol 酒精, msg 調味料（アミノ酸等）

pork-jerky / zh / 猪肉脯 / Pork Jerky | لحم خنزير مجفف | 猪肉脯
老街坊 = Laojiefang / 老街坊食品有限公司 = Laojiefang Foods / 6909876543216 / SC10987654321098
energy_kj 1420 kJ 17, protein 32 g 53, fat 11 g 18, carbohydrate 28 g 9, sodium 1500 mg 75
pork 猪肉, sugar 白砂糖, soy-sauce 酱油, fish-sauce 鱼露, lard 猪油, cooking-wine 料酒, spices 香辛料

protein-bar / en / Peanut Protein Bar / Peanut Protein Bar | لوح بروتين بالفول السوداني | 花生蛋白棒
Stride / Stride Nutrition Inc. / 0712345678904 / KOSHER GLUTEN_FREE
protein 33 g 55, energy_kj 1710 kJ 20, fat 18 g 30, fiber 9 g 36, carbohydrate 29 g 10, calcium 240 mg 30
peanuts Peanuts, whey-powder Whey powder, collagen Collagen peptides, glycerin Glycerin, starch-syrup Tapioca syrup, calcium Calcium carbonate, xanthan Xanthan gum, flavouring Natural flavours`

/**
 * An array in the order of the table. `trim` is needed because the table starts with a line break:
 * without it, the first package would have an empty head line and its other parts would each be
 * read one line too early. The lines between packages must be completely empty; a single space
 * there would join two packages, and the second would be dropped, since only four lines of a block
 * are read.
 */
export const products = packages
  .trim()
  .split('\n\n')
  .map((block): Product => {
    // The four lines have no marks and are recognised by their order alone, so a package without
    // nutrition facts would still need a line in that place.
    const [head = '', maker = '', nutrition = '', ingredientList = ''] = block.split('\n')
    // The last part, `name`, still contains the " | " between its translations, which
    // `parseTranslations` handles below.
    const [id = '', language = '', printed = '', name = ''] = head.split(' / ')
    // `brand` and `manufacturer` may each still hold two forms. The certificates are separated by
    // spaces, so "HALAL ISO22000 HACCP" becomes three entries and a code of several words needs
    // underscores, as in "GLUTEN_FREE".
    const [brand = '', manufacturer = '', barcode = '', certificates = ''] = maker.split(' / ')
    return {
      id,
      language,
      printed,
      name: parseTranslations(name),
      brand: parsePrintedText(brand),
      manufacturer: parsePrintedText(manufacturer),
      barcode,
      certificates: certificates.split(' '),
      nutrition: nutrition.split(', ').map(fact => {
        // "vitamin_c 12.5 mg 12.5" gives the name, 12.5, "mg" and 12.5 percent. Spaces separate
        // the parts, hence the underscore in the name, and decimals need a point. This `name`
        // hides the product's name within the callback.
        const [name = '', value, unit = '', percent] = fact.split(' ')
        // The percentage is taken from the table, not calculated, and may exceed 100: the sodium
        // of `miso-soup` has 145.
        return { name, value: Number(value), unit, nutritionPercent: Number(percent) }
      }),
      ingredients: ingredientList.split(', ').map(row => {
        // Only the first space separates, so the printed text may contain more: "rum Rum (8 %)"
        // gives the code "rum" and the text "Rum (8 %)". A row without a space does not match, and
        // destructuring the null result stops the module from loading. `printed` here is the
        // ingredient's text and hides the product's.
        const [, code = '', printed = ''] = /^(\S+) (.+)$/.exec(row)!
        // The `!` is for the type check only and tests nothing at run time, so each code in the
        // table must exist in `ingredients`; `toIngredientRows` reads its fields without checking.
        return { ingredient: ingredients.get(code)!, printed }
      }),
    }
  })

/**
 * The id goes into the path unencoded. The present ids consist of lower-case letters and hyphens;
 * `soy-sauce` gives "/pictures/packages/soy-sauce.jpg".
 */
export const getPackagePictureUrl = ({ id }: Product) => `/pictures/packages/${id}.jpg`

/**
 * `Partial` because other statuses have no colour of their own: their rows get `color: undefined`,
 * which leaves the background to whoever displays them. Typing the keys by `halalStatus` makes a
 * misspelt status a compile error.
 */
const BACKGROUND_COLOURS: Partial<Record<Ingredient['halalStatus'], string>> = { HARAM: '#FDECED', DOUBT: '#FFF4DD' }

/** Returns the analysis of each ingredient in the user's language. */
export const toIngredientRows = (product: Product, language: string) =>
  product.ingredients.map(({ ingredient, printed }) => ({
    // contains the printed language, so that the ingredient's details can show the printed name
    code: `${ingredient.code}.${product.language}`,
    origin: printed,
    translate: translate(ingredient.name, language),
    type: ingredient.type,
    source: translate(ingredient.short, language),
    halalStatus: ingredient.halalStatus,
    color: BACKGROUND_COLOURS[ingredient.halalStatus],
  }))
