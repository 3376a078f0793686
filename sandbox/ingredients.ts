/*
 * Builds a read-only-by-convention catalogue of food ingredients from two compact texts when the
 * module loads. The facts and explanations about origins are parsed first into `sources`, then the
 * rows of `table` are split and each is joined with the origin that it names by key. The result is
 * the exported map from ingredient code to a flat record, so a lookup needs no second step to find
 * the verdict. Since the rows hold no verdict themselves, a change to one origin reaches all
 * ingredients that refer to it. The origins must stand before the map in the file, because the map
 * reads them at once.
 */
import { parseTranslations, type TranslatedText } from './texts'

/** The origin of an ingredient, which determines its verdict in the sandbox. */
interface Source {
  /**
   * The verdict belongs to the origin and not to the single ingredient. Changing it for `either`,
   * for example, changes emulsifier, shortening and glycerin together. An ingredient that needs
   * another verdict must point to another origin, as pork-gelatin and beef-gelatin do: the first
   * is HARAM through `pork`, the second DOUBT through `meat`.
   */
  halalStatus: 'HALAL' | 'DOUBT' | 'HARAM' | 'UNKNOWN'
  /** The name used in a product's ingredient list. */
  type: string
  /** The name used in the ingredient's details. */
  sourceCategory: string
  /**
   * Also shared by all ingredients of one origin: strawberries and cocoa-mass both get RAW from
   * `plant`. It contains no spaces, because a space would end the word in the facts string.
   */
  processingMethod: string
  /**
   * The reason for the verdict in one phrase. It describes the origin in general, so it must fit
   * each ingredient that refers to it and cannot mention one by name.
   */
  short: TranslatedText
  /**
   * The full explanation of the verdict, under the same restriction as `short`: for `milk` it has
   * to hold for egg and honey as well.
   */
  long: TranslatedText
  /**
   * How such ingredients are usually made, in prose; `processingMethod` holds the same subject as
   * a single keyword.
   */
  production: TranslatedText
}

/**
 * Turns four strings into one origin. The first packs four keywords, separated by single spaces,
 * in the order status, type, category, method; the other three are texts in the order English,
 * Arabic, Chinese, separated by " | ". For 'HALAL plant PLANT RAW' the result has the status
 * HALAL, the type plant, the category PLANT and the method RAW. The order of the words is the only
 * thing that tells them apart, so swapping two of them raises no error.
 */
const parseSource = (facts: string, short: string, long: string, production: string): Source => {
  // Splitting at exactly one space means that a doubled space yields an empty word and moves the
  // following ones by a place. Missing words after the first become empty strings, and a fifth
  // word would be dropped. Keywords of several words therefore use underscores, as in
  // `non_slaughter_animal`.
  const [halalStatus, type = '', sourceCategory = '', processingMethod = ''] = facts.split(' ')
  // The cast only satisfies the compiler; nothing compares the word with the four permitted values
  // at run time, so a misspelt status would pass into the catalogue unchanged.
  return {
    halalStatus: halalStatus as Source['halalStatus'],
    type,
    sourceCategory,
    processingMethod,
    short: parseTranslations(short),
    long: parseTranslations(long),
    production: parseTranslations(production),
  }
}

/**
 * The keys are the words used in the second column of `table`, so renaming one means changing its
 * rows too. Status and type are independent facts: `pork` and `meat` have the same type, category
 * and method, yet one is HARAM and the other DOUBT, so a verdict can't be derived from the type.
 * `unnamed` and `unchecked` both have the status UNKNOWN but differ in the reason: in the first
 * the pack hides the substances, in the second the origin has not been studied.
 */
const sources = {
  plant: parseSource(
    'HALAL plant PLANT RAW',
    'It comes from a plant | مصدره نباتي | 来自植物',
    'What grows from the soil is permitted, as long as it neither intoxicates nor harms. | كل ما ينبت من الأرض مباح ما لم يُسكر أو يضر. | 土地里长出的食物，只要不醉人、不伤身，都是允许的。',
    'Harvested, cleaned and cut or ground. | يُحصد ويُنظف ثم يُقطع أو يُطحن. | 收割、清洗后切碎或磨细。',
  ),
  extract: parseSource(
    'HALAL plant EXTRACT EXTRACTION',
    'Pressed or drawn from a plant | معصور أو مستخلص من نبات | 由植物压榨或提取',
    'The source is a plant and no alcohol stays in the product, so it is permitted. | المصدر نباتي ولا يبقى كحول في المنتج، فهو مباح. | 原料是植物，成品中不残留酒精，因此是允许的。',
    'The plant is pressed or soaked in water, and what runs off is filtered. | يُعصر النبات أو يُنقع في الماء ثم يُصفى السائل. | 将植物压榨或浸泡，再把汁液过滤。',
  ),
  mineral: parseSource(
    'HALAL mineral MINERAL REFINING',
    'It comes from the ground or the sea, not from an animal | مصدره الأرض أو البحر لا الحيوان | 来自矿物或海水，与动物无关',
    'Minerals are pure by nature and permitted. | المعادن طاهرة بطبيعتها ومباحة. | 矿物本身洁净，是允许的。',
    'Mined or dried from water, then cleaned. | يُستخرج من المناجم أو يُجفف من الماء ثم يُنقى. | 开采或由水中晒干，再经提纯。',
  ),
  milk: parseSource(
    'HALAL non_slaughter_animal ANIMAL RAW',
    'Taken from the animal without slaughter | يؤخذ من الحيوان دون ذبح | 无需屠宰即可取得',
    'Milk, eggs and honey of permitted animals are permitted, and nothing has to be slaughtered for them. | اللبن والبيض والعسل من الحيوانات المباحة حلال ولا حاجة إلى ذبح. | 允许食用的动物所产的奶、蛋和蜂蜜都是允许的，无需屠宰。',
    'Collected, heated for safety and often dried to a powder. | يُجمع ويُسخن للسلامة وكثيراً ما يُجفف إلى مسحوق. | 收集后加热杀菌，常再干燥成粉。',
  ),
  sea: parseSource(
    'HALAL aquatic AQUATIC HEAT_COOKING',
    'Food from the sea | من طعام البحر | 来自海中的食物',
    'Food from the sea is permitted and needs no slaughter. Some schools leave out shellfish: follow yours. | طعام البحر مباح ولا يحتاج إلى ذبح. وتستثني بعض المذاهب الصدفيات، فاتبع مذهبك. | 海产是允许的，无需屠宰。部分教法学派不食贝壳类，请依照您所遵循的学派。',
    'Caught or farmed, cleaned, then cooked or dried. | يُصاد أو يُربى ثم يُنظف ويُطهى أو يُجفف. | 捕捞或养殖后清洗，再煮熟或晒干。',
  ),
  fermented: parseSource(
    'HALAL fermentation FERMENTED FERMENTATION',
    'Fermented, with no alcohol that matters left | مخمر ولا يبقى فيه كحول يُذكر | 经发酵制成，酒精几乎不残留',
    'The little alcohol that forms on the way turns into something else and does not intoxicate. | ما يتكون من كحول قليل أثناء التخمير يتحول إلى مادة أخرى ولا يُسكر. | 发酵中产生的少量酒精已转化为别的物质，不会醉人。',
    'Cultures or moulds work on the raw material for days or months. | تعمل البكتيريا أو الفطريات على المادة الخام أياماً أو شهوراً. | 菌种作用于原料数日至数月。',
  ),
  additive: parseSource(
    'HALAL additive_plant_synth ADDITIVE REFINING',
    'An additive made from plants | مادة مضافة من أصل نباتي | 由植物制成的添加剂',
    'This additive is always made from plants or minerals, whoever makes it. | تُصنع هذه المادة دائماً من النبات أو المعادن أياً كان صانعها. | 无论由谁生产，这种添加剂都以植物或矿物为原料。',
    'Separated from the plant, cleaned and dried to a powder. | تُفصل عن النبات وتُنقى وتُجفف إلى مسحوق. | 从植物中分离、提纯并干燥成粉。',
  ),
  synthetic: parseSource(
    'HALAL synthetic SYNTHETIC SYNTHESIS',
    'Made in a plant, without anything from an animal | يُصنع في المصنع دون أي مادة حيوانية | 人工合成，不含动物成分',
    'Nothing from an animal and no drinking alcohol goes into it. | لا تدخل فيه مادة حيوانية ولا كحول للشرب. | 生产中不使用动物原料，也不使用饮用酒精。',
    'Put together from simple substances, then purified. | يُركب من مواد بسيطة ثم يُنقى. | 由简单物质合成后提纯。',
  ),
  pork: parseSource(
    'HARAM slaughter_animal ANIMAL EXTRACTION',
    'Made from pork | مصنوع من لحم الخنزير | 由猪制成',
    'The pack names pork as the source. Everything taken from the pig is forbidden, and boiling it down does not change that. | تذكر العبوة الخنزير مصدراً. كل ما يؤخذ من الخنزير محرم، ولا يغير الغلي ذلك. | 包装写明来源是猪。取自猪的一切都是禁止的，熬煮也不会改变这一点。',
    'Meat, skin or bones are boiled slowly, filtered, and often dried. | يُغلى اللحم أو الجلد أو العظم ببطء ثم يُصفى وكثيراً ما يُجفف. | 将肉、皮或骨慢慢熬煮、过滤，常再干燥。',
  ),
  alcohol: parseSource(
    'HARAM alcohol SPECIAL DISTILLATION',
    'It is an alcoholic drink | هو مشروب كحولي | 属于酒精饮料',
    'Drinks that intoxicate are forbidden, also as an ingredient in a small amount. | المشروبات المسكرة محرمة ولو كانت مكوناً بكمية قليلة. | 醉人的饮料是禁止的，即使只是少量用作配料。',
    'Sugar or grain is fermented, and the alcohol is often distilled. | يُخمر السكر أو الحبوب وكثيراً ما يُقطر الكحول. | 糖或谷物发酵后，常再蒸馏。',
  ),
  meat: parseSource(
    'DOUBT slaughter_animal ANIMAL EXTRACTION',
    'The pack does not tell how the animal was slaughtered | لا تذكر العبوة كيف ذُبح الحيوان | 包装未说明屠宰方式',
    'Beef, lamb and poultry are permitted when they were slaughtered by the rules. Look for a halal mark, or ask the manufacturer. | لحم البقر والضأن والدواجن مباح إذا ذُبح وفق الشرع. ابحث عن علامة حلال أو اسأل الشركة المصنعة. | 牛、羊、禽肉按教规屠宰才允许食用。请查看是否有清真标志，或询问生产商。',
    'Meat, fat or bones are cooked out and thickened. | يُطهى اللحم أو الدهن أو العظم ويُكثف. | 将肉、脂肪或骨熬煮后浓缩。',
  ),
  either: parseSource(
    'DOUBT additive_unknown ADDITIVE CHEMICAL_MODIFICATION',
    'From plants or from animal fat | من نبات أو من دهن حيواني | 来自植物或动物脂肪',
    'It can be made from plant oil or from animal fat, pork included, and the pack does not say which. The manufacturer knows. | قد يُصنع من زيت نباتي أو من دهن حيواني ومنه الخنزير، ولا تذكر العبوة أيهما. الشركة المصنعة تعرف ذلك. | 它可由植物油制成，也可由动物脂肪（包括猪油）制成，包装没有说明。可以询问生产商。',
    'Fat is split and put together again in another form. | يُفكك الدهن ثم يُركب في صورة أخرى. | 将油脂分解后重新组合。',
  ),
  insect: parseSource(
    'DOUBT additive_animal_insect ADDITIVE EXTRACTION',
    'Drawn from an insect | مستخلص من حشرة | 由昆虫提取',
    'Scholars differ on what is drawn from insects: many forbid it, some permit it. | اختلف العلماء فيما يُستخلص من الحشرات: كثيرون يحرمونه وبعضهم يبيحه. | 学者对取自昆虫的成分看法不一：多数禁止，少数允许。',
    'The insects or what they leave are dried, dissolved and filtered. | تُجفف الحشرات أو ما تفرزه ثم يُذاب ويُصفى. | 将昆虫或其分泌物干燥、溶解并过滤。',
  ),
  unnamed: parseSource(
    'UNKNOWN complex_flavor COMPLEX MIXING',
    'The pack does not say what is in it | لا تذكر العبوة ما فيه | 包装未说明其中的成分',
    'Behind this word stand several substances, and the pack names none of them. | وراء هذه الكلمة عدة مواد ولا تذكر العبوة أياً منها. | 这个词背后有多种物质，而包装一种也没有写明。',
    'Several substances are mixed; the maker keeps the recipe. | تُخلط عدة مواد ويحتفظ الصانع بالوصفة. | 由多种物质混合而成，配方由厂家保密。',
  ),
  unchecked: parseSource(
    'UNKNOWN unknown OTHER UNKNOWN',
    'Nobody has looked into this one yet | لم يُدرس هذا المكون بعد | 尚无人核实过这种配料',
    'We know its name, but not where it comes from. | نعرف اسمه ولا نعرف مصدره. | 我们知道它的名称，但不知道它的来源。',
    'Not known. | غير معروف. | 未知。',
  ),
}

/**
 * A flat record: the fields of the origin lie beside those of the row, without a reference to the
 * key in `sources`. After loading, the record no longer tells which origin it came from, only what
 * that origin said.
 */
export interface Ingredient extends Source {
  /**
   * The same string as the key in the map, repeated here so that a record can be passed on alone.
   * It can't contain whitespace, since that ends the column; hence the hyphens in `soy-sauce`.
   */
  code: string
  /**
   * Parsed from the last column, the only one that may contain spaces, as in "Starch syrup".
   */
  name: TranslatedText
  /**
   * The role in the product, which varies within one origin: corn-starch and palm-oil both refer
   * to `extract`, but the first is a STABILIZER_THICKENER and the second an AUXILIARY_MATERIAL. It
   * is taken from the row without a check against a list.
   */
  ingredientFunction: string
  /** Health, calories, nutrients, processing, allergens: from 1 to 5, or 0 if not rated. */
  levels: number[]
}

/** Each row: code | key of `sources` | function | levels | name */
const table = `
  sugar            plant      SWEETENER              45141  Sugar | سكر | 白砂糖
  starch-syrup     extract    SWEETENER              44141  Starch syrup | شراب النشا | 淀粉糖浆
  wheat-flour      plant      MAIN_MATERIAL          24325  Wheat flour | دقيق القمح | 小麦粉
  corn-starch      extract    STABILIZER_THICKENER   34131  Corn starch | نشا الذرة | 玉米淀粉
  tapioca-starch   extract    MAIN_MATERIAL          34131  Tapioca starch | نشا التابيوكا | 木薯淀粉
  palm-oil         extract    AUXILIARY_MATERIAL     45231  Palm oil | زيت النخيل | 棕榈油
  sunflower-oil    extract    AUXILIARY_MATERIAL     25331  Sunflower oil | زيت دوار الشمس | 葵花籽油
  sesame-oil       extract    SEASONING              25334  Sesame oil | زيت السمسم | 芝麻油
  coconut          plant      MAIN_MATERIAL          25322  Coconut | جوز الهند | 椰子
  strawberry-juice extract    AUXILIARY_MATERIAL     12422  Strawberry juice | عصير الفراولة | 草莓汁
  strawberries     plant      AUXILIARY_MATERIAL     11512  Strawberries | فراولة | 草莓
  tomatoes         plant      MAIN_MATERIAL          11511  Tomatoes | طماطم | 番茄
  onion            plant      SEASONING              11411  Onion | بصل | 洋葱
  garlic           plant      SEASONING              11411  Garlic | ثوم | 大蒜
  chilli           plant      SEASONING              11411  Chilli | فلفل حار | 辣椒
  tamarind         plant      SEASONING              12411  Tamarind | تمر هندي | 罗望子
  black-pepper     plant      SEASONING              11411  Black pepper | فلفل أسود | 黑胡椒
  palm-sugar       plant      SWEETENER              34221  Palm sugar | سكر النخيل | 棕榈糖
  soybeans         plant      MAIN_MATERIAL          13515  Soybeans | فول الصويا | 大豆
  peanuts          plant      MAIN_MATERIAL          25515  Peanuts | فول سوداني | 花生
  pistachios       plant      AUXILIARY_MATERIAL     14514  Pistachios | فستق | 开心果
  dates            plant      MAIN_MATERIAL          14511  Dates | تمر | 椰枣
  rose-water       extract    SEASONING              11221  Rose water | ماء الورد | 玫瑰水
  cocoa-mass       plant      MAIN_MATERIAL          24522  Cocoa mass | كتلة الكاكاو | 可可液块
  cocoa-butter     extract    AUXILIARY_MATERIAL     35222  Cocoa butter | زبدة الكاكاو | 可可脂
  cocoa-powder     plant      AUXILIARY_MATERIAL     23532  Cocoa powder | مسحوق الكاكاو | 可可粉
  water            mineral    MAIN_MATERIAL          11111  Water | ماء | 水
  salt             mineral    SEASONING              41121  Salt | ملح | 食盐
  baking-soda      mineral    PROCESSING_AID         21131  Baking soda | بيكربونات الصوديوم | 碳酸氢钠
  calcium          mineral    NUTRITIONAL_SUPPLEMENT 11431  Calcium carbonate | كربونات الكالسيوم | 碳酸钙
  milk-powder      milk       MAIN_MATERIAL          24435  Milk powder | حليب مجفف | 奶粉
  milk             milk       MAIN_MATERIAL          12525  Milk | حليب | 牛奶
  whey-powder      milk       AUXILIARY_MATERIAL     23435  Whey powder | مسحوق مصل اللبن | 乳清粉
  butter           milk       AUXILIARY_MATERIAL     35224  Butter | زبدة | 黄油
  egg              milk       MAIN_MATERIAL          13515  Egg | بيض | 鸡蛋
  honey            milk       SWEETENER              24411  Honey | عسل | 蜂蜜
  shrimp           sea        MAIN_MATERIAL          12525  Shrimp | روبيان | 虾
  dried-shrimp     sea        SEASONING              22525  Dried shrimp | روبيان مجفف | 虾米
  bonito           sea        SEASONING              12524  Dried bonito | سمك البونيتو المجفف | 鲣鱼干
  seaweed          sea        MAIN_MATERIAL          11521  Seaweed | أعشاب بحرية | 海苔
  fish-sauce       sea        SEASONING              42324  Fish sauce | صلصة السمك | 鱼露
  soy-sauce        fermented  SEASONING              32235  Soy sauce | صلصة الصويا | 酱油
  miso             fermented  MAIN_MATERIAL          22425  Soybean paste (miso) | معجون الصويا (ميسو) | 味噌
  yeast-extract    fermented  FLAVOR_ENHANCER        22331  Yeast extract | خلاصة الخميرة | 酵母提取物
  cultures         fermented  PROCESSING_AID         11321  Yoghurt cultures | بكتيريا اللبن | 乳酸菌
  citric-acid      fermented  ACIDULANT_PH_REGULATOR 21131  Citric acid | حمض الستريك | 柠檬酸
  soy-lecithin     additive   EMULSIFIER             22234  Soy lecithin | ليسيثين الصويا | 大豆卵磷脂
  xanthan          additive   STABILIZER_THICKENER   21141  Xanthan gum | صمغ الزانثان | 黄原胶
  caramel          additive   COLORING_AGENT         32141  Caramel colour | لون الكراميل | 焦糖色
  carotene         additive   COLORING_AGENT         11331  Beta-carotene | بيتا كاروتين | β-胡萝卜素
  vitamin-c        synthetic  NUTRITIONAL_SUPPLEMENT 11531  Vitamin C | فيتامين ج | 维生素C
  vanillin         synthetic  FLAVOR_ENHANCER        21141  Vanillin | فانيلين | 香兰素
  msg              synthetic  FLAVOR_ENHANCER        31142  Monosodium glutamate | غلوتامات أحادي الصوديوم | 谷氨酸钠
  sorbate          synthetic  PRESERVATIVE           31142  Potassium sorbate | سوربات البوتاسيوم | 山梨酸钾
  pork             pork       MAIN_MATERIAL          34421  Pork | لحم خنزير | 猪肉
  pork-gelatin     pork       STABILIZER_THICKENER   23442  Gelatin (pork) | جيلاتين (خنزير) | 明胶（猪）
  pork-extract     pork       FLAVOR_ENHANCER        33241  Pork extract | خلاصة لحم الخنزير | 猪肉提取物
  lard             pork       AUXILIARY_MATERIAL     55131  Lard | دهن الخنزير | 猪油
  rum              alcohol    SEASONING              54141  Rum | رم | 朗姆酒
  cooking-wine     alcohol    SEASONING              43131  Cooking wine | نبيذ الطبخ | 料酒
  alcohol          alcohol    PRESERVATIVE           53141  Alcohol | كحول | 酒精
  beef-gelatin     meat       STABILIZER_THICKENER   23442  Gelatin (beef) | جيلاتين (بقري) | 明胶（牛）
  collagen         meat       NUTRITIONAL_SUPPLEMENT 12341  Collagen | كولاجين | 胶原蛋白
  emulsifier       either     EMULSIFIER             33142  Emulsifier | مستحلب | 乳化剂
  shortening       either     AUXILIARY_MATERIAL     55141  Shortening | سمن صناعي | 起酥油
  glycerin         either     HUMECTANT_MOISTURIZER  23141  Glycerin | غليسرين | 甘油
  cochineal        insect     COLORING_AGENT         31134  Cochineal | كوشينيل | 胭脂虫红
  shellac          insect     OTHER                  31131  Shellac | شيلاك | 虫胶
  flavouring       unnamed    FLAVOR_ENHANCER        00040  Flavouring | منكهات | 香精
  spices           unnamed    SEASONING              00030  Spice mix | خليط توابل | 混合香辛料
  seasoning        unnamed    FLAVOR_ENHANCER        00040  Seasoning powder | مسحوق منكه | 调味粉
  thickener        unchecked  STABILIZER_THICKENER   00000  Modified thickener | مكثف معدل | 改性增稠剂`

/**
 * Trimming removes the line break after the opening backtick, which would otherwise give an empty
 * first line that the pattern below can't match. The map keeps the order of the rows when it is
 * iterated. If a code occurred twice, the later row would replace the earlier record but keep its
 * position, without an error. A lookup with a code that is not in the table gives undefined.
 */
export const ingredients = new Map(
  table
    .trim()
    .split('\n')
    .map((line): [string, Ingredient] => {
      // Four columns without whitespace, then the rest of the line as the name, so the number of
      // spaces used for alignment is irrelevant. A line that doesn't match, such as a blank one
      // between rows, gives null, and destructuring null throws while the module loads. A
      // forgotten column is not always noticed: without its levels, the starch-syrup row would
      // still match, with "Starch" as the levels and "syrup | …" as the name. The defaults only
      // serve the type checker, because a match fills all five groups.
      const [, code = '', from = '', ingredientFunction = '', levels = '', name = ''] =
        /^\s*(\S+)\s+(\S+)\s+(\S+)\s+(\S+)\s+(.+)$/.exec(line)!
      // The origin is spread first, so that a field of the row would win if both ever had the same
      // name. The spread is shallow: ingredients of one origin share the same parsed texts, so
      // these must not be changed in place. An unknown key gives undefined, whose spread adds
      // nothing, and the record would lack its verdict without an error. The levels stay a string
      // until they are split into digits, which preserves leading zeros: 45141 becomes [4, 5, 1,
      // 4, 1], and 00040 becomes [0, 0, 0, 4, 0], where only processing is rated.
      return [
        code,
        {
          ...sources[from as keyof typeof sources],
          code,
          ingredientFunction,
          levels: [...levels].map(Number),
          name: parseTranslations(name),
        },
      ]
    }),
)
