/*
 * Turns an indented text table into a tree of trade categories and hands it out in one language at
 * a time. Loading the module parses the rows by indentation and then numbers the nodes, because
 * parsing leaves each id at 0. Later calls only read this shared tree and build new objects from
 * it.
 */
import { translate, parseTranslations, type TranslatedText } from './texts'

interface Category {
  id: number
  name: TranslatedText
  children: Category[]
}

/** One category per line; subcategories are indented. */
const rows = `
Food & Beverage | الأغذية والمشروبات | 食品饮料
  Grains & Rice | الحبوب والأرز | 谷物大米
    Basmati rice | أرز بسمتي | 巴斯马蒂米
    Wheat flour | دقيق القمح | 小麦粉
    Noodles | معكرونة | 面条
  Oils & Vinegars | الزيوت والخل | 油醋
    Olive oil | زيت الزيتون | 橄榄油
    Palm oil | زيت النخيل | 棕榈油
  Honey & Spreads | العسل والمربى | 蜂蜜与抹酱
  Coffee & Tea | القهوة والشاي | 咖啡与茶
    Coffee beans | حبوب البن | 咖啡豆
    Black tea | شاي أسود | 红茶
    Herbal tea | شاي الأعشاب | 花草茶
  Dates & Dried Fruit | التمور والفواكه المجففة | 椰枣与干果
Meat & Seafood | اللحوم والمأكولات البحرية | 肉类海鲜
  Poultry | الدواجن | 禽肉
  Beef & Lamb | لحم البقر والغنم | 牛羊肉
  Fish & Shrimps | الأسماك والروبيان | 鱼虾
Dairy & Eggs | الألبان والبيض | 乳制品与蛋类
Cosmetics & Skincare | مستحضرات التجميل والعناية بالبشرة | 化妆品与护肤
  Soap | الصابون | 肥皂
    Olive soap | صابون الزيتون | 橄榄皂
    Rose soap | صابون الورد | 玫瑰皂
  Fragrances | العطور | 香水
  Hair care | العناية بالشعر | 护发
Clothing & Textiles | الملابس والمنسوجات | 服装纺织
  Scarves | الأوشحة | 头巾
  Prayer rugs | سجادات الصلاة | 礼拜毯
  Fabrics | الأقمشة | 面料
Packaging | التعبئة والتغليف | 包装
  Cartons | الكراتين | 纸箱
  Glass | الزجاج | 玻璃容器
  Pouches | الأكياس | 包装袋
Machines | الآلات | 机械设备
  Filling lines | خطوط التعبئة | 灌装线
  Bakery machines | آلات المخابز | 烘焙设备
Gifts & Crafts | الهدايا والحرف اليدوية | 礼品工艺品
`

function parseCategories(lines: string[], depth = 0): Category[] {
  // A line belongs to this level only if it is indented by exactly two spaces per depth, so a line
  // that skips a level is dropped without an error.
  const starts = lines.flatMap((line, index) => (line.search(/\S/) === depth * 2 ? [index] : []))
  // The lines before the next start form the subtree; after the last start the end is undefined,
  // so slice runs to the end. A leaf gets an empty slice, which ends the recursion.
  return starts.map((start, place) => ({
    id: 0,
    name: parseTranslations(lines[start]!),
    children: parseCategories(lines.slice(start + 1, starts[place + 1]), depth + 1),
  }))
}

const tree = parseCategories(rows.split('\n').filter(Boolean))
let lastId = 900
/**
 * Numbers a parent before its children: Food & Beverage gets 901, Grains & Rice 902, Basmati rice
 * 903 and Oils & Vinegars 906. A row inserted higher up shifts all later ids.
 */
const assignIds = (nodes: Category[]) =>
  nodes.forEach(node => {
    node.id = ++lastId
    assignIds(node.children)
  })
assignIds(tree)

/**
 * Leaves get null for children, not an empty array.
 */
export const getTradeCategories = (language: string, nodes = tree): object[] =>
  nodes.map(({ id, name, children }) => ({
    id,
    cateName: translate(name, language),
    cateCode: `T${id}`,
    children: children.length ? getTradeCategories(language, children) : null,
  }))
