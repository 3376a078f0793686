/*
 * Provides the sample purchase requests and converts requests into the responses for lists and
 * detail pages. `createSampleRequests` parses a text table into `PurchaseRequest` objects that
 * hold every text in all languages. `toRequestRow` then picks one language and adds what depends
 * on the user, and `toRequestDetail` extends that row with contact details, a deadline and other
 * requests. What a viewer may see is decided only during this conversion, so the stored objects
 * always contain the full data.
 */
import type { TradeLead } from '../src/api/trade'
import { companies, toOwnerFields, type Company } from './companies'
import { getDrawingUrl } from './drawings'
import { translate, parseTranslations, type TranslatedText } from './texts'

/** A company's purchase request. */
export interface PurchaseRequest {
  id: number
  /**
   * May be a getter that builds a new object on each read, as in requests published by users.
   * Compare companies by `id` or `code`, not by identity.
   */
  company: Company
  name: TranslatedText
  description: TranslatedText
  /**
   * A string, because ranges such as "500-600" are allowed.
   */
  quantity: string
  /**
   * Empty if the table gives only a number, as for the looms.
   */
  unit: string
  /**
   * One of CUSTOMIZATIONS in the sample data, or undefined if the row names none; "NONE" is a
   * value of its own.
   */
  customization?: string
  certification: string[]
  patent: string[]
  /** Who can see the contact details: everybody, certified suppliers, or nobody. */
  contact: 'open' | 'certified' | 'nobody'
  images: string[]
  /** Accepted countries of origin. */
  origins: string[]
  /**
   * The time of publication in milliseconds. The default deadline is counted from it.
   */
  time: number
  /** For example "2027-01-31"; by default fifty days after publication. */
  deadline?: string
  /**
   * Nothing here filters by it; it only turns the status of a row from ACTIVE into CLOSED.
   */
  isClosed: boolean
}

/**
 * company of companies.ts | quantity unit | customization, certificates and patents, visibility of the contact |
 * drawings | countries of origin | product followed by a line with the description; "closed" requests are only shown on
 * the company's page
 */
const rows = `
alnoor | 24 ton | OEM Halal ISO_22000 | offers/basmati offers/rice-sack goods/rice | IN PK | Extra-long basmati rice | أرز بسمتي طويل الحبة | 超长粒巴斯马蒂米
Steamed, 5 kg bags under our own label. First delivery to Jebel Ali before the end of April, then every month. | مبخّر، أكياس 5 كغ بعلامتنا التجارية. التسليم الأول إلى جبل علي قبل نهاية أبريل، ثم كل شهر. | 蒸制，5 公斤袋装，贴我方品牌。首批四月底前运抵杰贝阿里港，此后每月一批。
rahmah | 300 kg | Halal | | | Dark couverture chocolate, 70% | شوكولاتة داكنة للحلويات 70% | 70% 黑巧克力
Without alcohol-based flavouring, in 10 kg boxes. | من دون منكّهات كحولية، في صناديق 10 كغ. | 不含酒精类香料，10 公斤箱装。
crescent | 8000 piece | Organic certified | goods/olive-soap goods/lavender-soap | TR SY | Olive oil soap | صابون بزيت الزيتون | 橄榄油皂
Cold pressed, 100 g bars, unwrapped. | معصور على البارد، قطع 100 غ من دون تغليف. | 冷制，每块 100 克，裸装。
diyafa | 2600 set | SUPPORT Halal certified | offers/shampoo offers/rose-soap | | Shampoo and lotion for hotel rooms | شامبو ولوشن لغرف الفنادق | 酒店客房洗发水与润肤露
Bottles of 30 ml that guests can open without reading glasses. | عبوات 30 مل يفتحها الضيف من دون نظارة القراءة. | 30 毫升瓶装，客人不戴老花镜也能打开。
bennett | 1200 box | Halal ISO9001 | goods/dates-plain goods/dates-mixed | SA AE | Medjool dates for Ramadan | تمر مجهول لرمضان | 斋月椰枣（帝王枣）
Large and soft, 1 kg boxes, on our shelves two weeks before the first fast. | كبير وطري في علب 1 كغ، على رفوفنا قبل أول يوم صيام بأسبوعين. | 大颗软糯，1 公斤盒装，开斋前两周上架。
tayba | 40 ton | Halal HACCP certified | offers/chicken | BR | Frozen whole chicken, 1,100 g | دجاج كامل مجمّد 1100 غ | 冷冻整鸡 1100 克
Hand-slaughtered, ten in a carton. The slaughterhouse must accept a visit. | ذبح يدوي، عشر دجاجات في الكرتونة. يجب أن يقبل المسلخ زيارة. | 手工屠宰，每箱十只，须接受屠宰场考察。
noor | 900 carton | Halal | offers/coconut-milk | ID TH | Coconut milk, 400 ml cans | حليب جوز الهند، علب 400 مل | 椰浆 400 毫升罐装
At least 60% coconut, without thickener. | 60% جوز هند على الأقل، بلا مواد مكثّفة. | 椰子含量不低于 60%，不含增稠剂。
gayo | 50000 piece | OEM Organic utility | offers/pouches | CN | Coffee pouches with a valve | أكياس قهوة بصمّام | 带排气阀咖啡袋
250 g, matt black, printed in two colours. Samples first, please. | 250 غ، سوداء غير لامعة، بطباعة لونين. نرجو العينات أولًا. | 250 克，哑光黑，双色印刷，请先寄样品。
weber | 3 piece | CE invention certified | offers/packing-machine | | Packing machine for flatbread | آلة تعبئة للخبز المسطّح | 薄饼包装机
60 packs a minute. It will stand in a bakery, so flour must not stop it. | 60 عبوة في الدقيقة. ستعمل في مخبز، فلا ينبغي أن يوقفها الطحين. | 每分钟 60 包，放在面包房使用，不能怕面粉。
farouk | 2 barrel | nobody | | MY ID | Refined palm oil | زيت نخيل مكرر | 精炼棕榈油
A trial order; twenty more follow when it sells. | طلب تجريبي، ويليه عشرون إن بيع جيدًا. | 试订单，好卖再追加二十桶。
yasmin | 12 kg | Halal | goods/sesame-paste | | Tahini for a supper club | طحينة لنادي عشاء | 私房晚餐用芝麻酱
Smooth, roasted, delivered to East London. | ناعمة ومحمّصة، مع التوصيل إلى شرق لندن. | 细滑烘焙型，送至伦敦东区。
oasis | 30000 piece | OEM_ODM design certified | offers/gift-boxes offers/cartons | CN TR | Gift boxes for dates | علب هدايا للتمر | 椰枣礼盒
Magnetic lid, twelve places, gold on dark green. | غطاء مغناطيسي واثنتا عشرة خانة، ذهبي على أخضر داكن. | 磁吸盖，十二格，墨绿底烫金。
aisyah | 4000 piece | NONE | offers/glass-jars | | Glass jars with gold lids | عبوات زجاجية بأغطية ذهبية | 金盖玻璃罐
220 ml, and they should survive a drop onto a kitchen floor. | 220 مل، ويُفضّل أن تتحمل السقوط على أرض المطبخ. | 220 毫升，掉在厨房地上最好也不碎。
qureshi | 1 piece | CE ISO9001 certified | offers/packing-machine | DE CN | Filling line for 5 kg rice bags | خط تعبئة لأكياس أرز 5 كغ | 5 公斤大米灌装线
With weighing, sealing and a mechanic who stays for a week. | مع الوزن والإغلاق وفني يبقى أسبوعًا. | 含称重、封口，技工驻场一周。
alnoor | 900 carton | Halal | offers/tomato-paste | TR EG | Tomato paste, 400 g tins | معجون طماطم، علب 400 غ | 番茄酱 400 克罐装
Double concentrated, easy-open lid. | مركّز مرتين، بغطاء سهل الفتح. | 双倍浓缩，易拉盖。
alnoor | 6 ton | Halal Organic | offers/olives | JO MA | Pitted green olives | زيتون أخضر منزوع النوى | 去核青橄榄
In brine, drums of 50 kg. | في محلول ملحي، براميل 50 كغ. | 盐渍，50 公斤桶装。
diyafa | 5000 piece | OEM | goods/prayer-mat-green goods/prayer-mat-blue | BD TR | Prayer rugs for guest rooms | سجادات صلاة لغرف الضيوف | 客房礼拜毯
With our palm tree in one corner, washable at 60 degrees. | مع نخلتنا في إحدى الزوايا، وتُغسل على 60 درجة. | 一角绣我们的棕榈标志，可 60 度水洗。
tayba | 18 ton | Halal certified | offers/lamb | | Chilled lamb, whole cuts | لحم غنم مبرّد، قطع كاملة | 冰鲜羊肉，整块
By air, twice a week, for the last ten days of Ramadan and Eid. | جوًا مرتين في الأسبوع، لأواخر رمضان والعيد. | 空运，每周两次，供斋月最后十天及开斋节。
noodles | 60 ton | HACCP | offers/flour | KZ | Bread flour with much gluten | طحين عالي الغلوتين | 高筋面粉
At least 13% protein, bags of 25 kg. | بروتين لا يقل عن 13%، أكياس 25 كغ. | 蛋白质不低于 13%，25 公斤袋装。
bennett | 480 piece | Halal Organic | goods/honey offers/acacia-honey | | Mountain honey in small jars | عسل جبلي في عبوات صغيرة | 小罐山蜜
A different flower for every month would be lovely. | نوع زهر مختلف لكل شهر سيكون رائعًا. | 每月换一种花蜜就更好了。
kaya | 2 set | CE utility | offers/coffee-roaster | TR IT | Nut roaster, 120 kg an hour | محمصة مكسرات، 120 كغ في الساعة | 坚果烘烤机，每小时 120 公斤
Gas, with a cooling tray. Used ones are welcome. | بالغاز، مع صينية تبريد. نرحّب بالمستعمل. | 燃气式，带冷却盘，二手也可。
rangpur | 3 ton | Organic certified | | IN UZ | Cotton yarn, naturally dyed | خيوط قطن بصبغات طبيعية | 天然染色棉纱
Indigo, madder and undyed white. | نيلي وأحمر الفوّة وأبيض بلا صبغ. | 靛蓝、茜草红与本白。
zainab | 10000 piece | ODM design | offers/glass-jars offers/rose-soap | CN IN | Jars and tubes for shea cream | عبوات وأنابيب لكريم الشيا | 乳木果霜瓶罐与软管
200 g and 50 g, recyclable, with a label that stands oil. | 200 غ و50 غ، قابلة للتدوير، بملصق يتحمل الزيت. | 200 克与 50 克，可回收，标签耐油。
farouk | 600 carton | Halal nobody | offers/peanut-butter | | Peanut butter, crunchy | زبدة فول سوداني مقرمشة | 颗粒花生酱
Two years of shelf life, please; ships are slow. | نرجو صلاحية سنتين، فالسفن بطيئة. | 保质期请给两年，船走得慢。
rahmah | 50 dozen | Halal | | MY | Eggs from free hens | بيض دجاج حر | 散养鸡蛋
Every Thursday morning to Shah Alam. | كل خميس صباحًا إلى شاه علم. | 每周四早上送到莎阿南。
souza | 80000 piece | HACCP OEM certified | offers/cartons | BR | Cartons for frozen poultry | كراتين للدواجن المجمدة | 冷冻禽肉纸箱
They must not soften at minus eighteen degrees. | يجب ألا تلين عند 18 درجة تحت الصفر. | 零下十八度不能变软。
jerash | 20000 piece | SUPPORT design | goods/olive-oil | | Dark glass bottles, 500 ml | زجاجات داكنة 500 مل | 500 毫升深色玻璃瓶
With a pourer that does not drip. | مع صبّابة لا تقطّر. | 带不滴漏倒油嘴。
kannauj | 5000 piece | ODM | goods/attar-oud goods/attar-rose | | Small bottles with glass stoppers | قوارير صغيرة بسدادات زجاجية | 玻璃塞小瓶
12 ml, six colours, tight enough for a suitcase. | 12 مل، ستة ألوان، محكمة بما يكفي لحقيبة السفر. | 12 毫升，六种颜色，装行李箱也不漏。
noor | 15 ton | Halal | offers/sugar | TH BR | White sugar | سكر أبيض | 白砂糖
Bags of 50 kg, delivered to Shah Alam. | أكياس 50 كغ مع التوصيل إلى شاه علم. | 50 公斤袋装，送到莎阿南。
tayba | 2000 carton | Halal certified | offers/mango offers/pineapple | EG PH | Fruit in its own juice | فواكه في عصيرها | 原汁水果罐头
Mango and pineapple, half and half, without added sugar. | مانجو وأناناس مناصفةً، بلا سكر مضاف. | 芒果菠萝各半，不加糖。
diyafa | 400 kg | Halal | goods/cardamom-coffee | | Arabic coffee with cardamom | قهوة عربية بالهيل | 豆蔻阿拉伯咖啡
Light roast, ground, in bags of 500 g for the lobbies. | تحميص فاتح، مطحونة، أكياس 500 غ لردهات الفنادق. | 浅烘研磨，500 克袋装，大堂使用。
bennett | 90 case | Halal | goods/pomegranate-syrup | TR LB | Pomegranate molasses | دبس الرمان | 石榴糖浆
Nothing but pomegranates on the label, and in the bottle. | لا شيء سوى الرمان على الملصق وفي الزجاجة. | 标签上只有石榴，瓶里也是。
crescent | 500 liter | Organic certified | goods/rose-water | | Rose water for cosmetics | ماء ورد للتجميل | 化妆品用玫瑰水
Steam distilled, with a laboratory report for each batch. | مقطّر بالبخار، مع تقرير مختبر لكل دفعة. | 蒸汽蒸馏，每批附检测报告。
gayo | 1 piece | CE | offers/coffee-roaster | DE TR | Coffee roaster, 30 kg | محمصة بن 30 كغ | 30 公斤咖啡烘焙机
With profiles that three roasters can agree on. | بإعدادات يتفق عليها ثلاثة محمّصين. | 烘焙曲线要让三位师傅都满意。
weber | 200 m2 | ISO9001 | | | Stainless steel sheets, 1.5 mm | ألواح فولاذ 1.5 مم | 1.5 毫米不锈钢板
Food grade, cut to size. | صالحة للأغذية ومقصوصة حسب القياس. | 食品级，按尺寸切割。
alnoor | 12 ton | Halal HACCP | offers/fish | OM | Frozen sardines | سردين مجمد | 冷冻沙丁鱼
Blocks of 10 kg, from boats that land every day. | قوالب 10 كغ من قوارب ترسو يوميًا. | 10 公斤冻块，来自每日靠岸的渔船。
aisyah | 200 kg | Halal | offers/chilli-paste | | Dried red chillies | فلفل أحمر مجفف | 干红辣椒
Hot, but my customers should still taste the rest. | حار، لكن على الزبائن أن يتذوقوا البقية أيضًا. | 要辣，但别盖过其他味道。
farouk | 1500 set | nobody | offers/teapot | CN TR | Tea sets for six | أطقم شاي لستة أشخاص | 六人茶具
Blue and white, in boxes that can be stacked. | أزرق وأبيض، في صناديق تُرصّ. | 青花瓷，包装可叠放。
wolfberry | 100000 piece | OEM Organic | offers/pouches offers/cartons | CN | Paper pouches without plastic | أكياس ورقية بلا بلاستيك | 无塑纸袋
100 g, with a window made of plants. | 100 غ، بنافذة من مواد نباتية. | 100 克装，植物基透明窗。
noodles | 1 set | CE ISO9001 certified | offers/bottle-filler | | Filling line for sauce bottles | خط تعبئة لزجاجات الصلصة | 酱料灌装线
Thick chilli oil with seeds; 2,000 bottles an hour. | زيت فلفل كثيف بالبذور، 2000 زجاجة في الساعة. | 带籽浓稠辣油，每小时 2000 瓶。
tayba | 7 ton | Halal | offers/garlic | CN EG | Fresh garlic | ثوم طازج | 鲜大蒜
5 cm and larger, nets of 10 kg. | 5 سم فأكبر، شباك 10 كغ. | 5 厘米以上，10 公斤网袋。
rahmah | 2 piece | NONE | offers/dough-mixer offers/bread-oven | | Dough mixer for a small kitchen | عجانة لمطبخ صغير | 小厨房和面机
20 litres, and quiet: the neighbours sleep at five. | 20 لترًا وهادئة، فالجيران نائمون في الخامسة. | 20 升，要安静，邻居五点还在睡。
diyafa | 1200 piece | SUPPORT | goods/hijab-sand goods/hijab-rose | BD ID | Scarves for the front desk | أوشحة لموظفات الاستقبال | 前台员工头巾
Light, sand and rose, with our name woven in. | خفيفة بلون الرمل والورد، واسمنا منسوج فيها. | 轻薄，沙色与玫瑰色，织入我们的名字。
bennett | 60 carton | Halal Organic certified | goods/mint-tea goods/black-tea | MA LK | Loose tea in tins | شاي سائب في علب معدنية | 罐装散茶
Mint and plain black, tins that people keep. | نعناع وأسود سادة، في علب يحتفظ بها الناس. | 薄荷茶与红茶，罐子要让人舍不得扔。
noor | 3000 pack | Halal HACCP | packages/noodles | VN CN | Instant noodles, vegetable | نودلز سريعة بالخضار | 蔬菜方便面
No shrimp and no pork extract, also not in the oil. | بلا روبيان ولا خلاصة خنزير، حتى في الزيت. | 油包也不得含虾和猪肉提取物。
oasis | 4 ton | Halal | goods/roasted-nuts | TR US | Almonds, blanched | لوز مقشور | 去皮杏仁
To be hidden in dates, so all of one size. | سيُخفى في التمر، فليكن بحجم واحد. | 用来夹在椰枣里，请大小一致。
kairui | 500 piece | CE utility invention | | DE | Small motors, 400 W | محركات صغيرة 400 واط | 400 瓦小电机
Quiet, dust-proof, with papers for Europe. | هادئة ومقاومة للغبار، مع وثائق لأوروبا. | 静音防尘，附欧盟认证文件。
hualin | 30 ton | ISO14001 | | FI | Kraft paper, 120 g | ورق كرافت 120 غ | 120 克牛皮纸
From forests that are planted again. | من غابات يُعاد غرسها. | 来自可再生林。
souza | 40 ton | certified | offers/corn | BR | Feed corn | ذرة علفية | 饲料玉米
Dry, this year’s harvest, delivered weekly. | جافة من محصول هذا العام، وتُسلّم أسبوعيًا. | 当年干玉米，每周交货。
tifaouine | 6000 piece | ODM design certified | goods/attar-musk offers/glass-jars | FR CN | Dropper bottles, 30 ml | زجاجات بقطارة 30 مل | 30 毫升滴管瓶
Amber glass, and droppers that stay with their bottle. | زجاج كهرماني وقطارات لا تفارق زجاجاتها. | 琥珀色玻璃，滴管不易脱落。
yasmin | 3 box | | goods/dried-mango | | Dried mango | مانجو مجفف | 芒果干
For children who think that it grows like this. | لأطفال يظنون أنه ينمو هكذا. | 给以为芒果就长这样的孩子们。
alnoor | 5 ton | Halal | offers/grapes | IN ZA | Seedless grapes | عنب بلا بذور | 无籽葡萄
Red and green, cartons of 8 kg, cooled all the way. | أحمر وأخضر، كراتين 8 كغ، مبردة طوال الطريق. | 红绿各半，8 公斤箱装，全程冷链。
qureshi | 90000 piece | OEM | offers/rice-cartons offers/rice-sack | PK | Woven rice bags, 5 kg | أكياس أرز منسوجة 5 كغ | 5 公斤编织米袋
With a zip and a handle; print in four colours. | بسحّاب ومقبض، وطباعة بأربعة ألوان. | 带拉链和提手，四色印刷。
zainab | 1 piece | CE nobody | | | Butter churn, 100 litres | خضّاضة زبدة 100 لتر | 100 升搅拌机
Twelve women do it by hand today. | اثنتا عشرة امرأة يفعلن ذلك باليد اليوم. | 目前由十二位妇女手工完成。
kannauj | 800 kg | Organic certified | | IN | Jasmine flowers, picked at night | ياسمين يُقطف ليلًا | 夜采茉莉花
In the still before noon, or not at all. | في جهاز التقطير قبل الظهر، وإلا فلا. | 当日中午前必须入锅蒸馏。
jerash | 2 piece | CE | offers/bottle-filler | IT | Bottling machine for oil | آلة تعبئة زيت | 橄榄油灌装机
Small, 600 bottles an hour, easy to wash. | صغيرة، 600 زجاجة في الساعة، سهلة الغسل. | 小型，每小时 600 瓶，易清洗。
crescent | 500-600 kg | certified | | | Laurel oil | زيت الغار | 月桂油
As much as there is this year. | كل ما يتوفر هذا العام. | 今年有多少要多少。
farouk | 0 ton | nobody | goods/rice | | Rice, any | أرز من أي نوع | 大米，品种不限
Send me your price list first. | أرسلوا لي قائمة الأسعار أولًا. | 请先发价目表。
rangpur | 40 | | | | Looms | أنوال | 织布机
Old ones, as long as they work. | قديمة، ما دامت تعمل. | 旧的也行，能用就好。
wolfberry | 20 crate | ISO Halal | | UZ | Walnuts & raisins | جوز وزبيب | 核桃与葡萄干
For a mix that sells at every station. | لخلطة تُباع في كل محطة. | 用于车站热销的混合果干。
alnoor | 10 ton | closed Halal | offers/sugar | | Brown sugar | سكر بني | 红糖
Found, thank you. | وجدناه، شكرًا. | 已找到，谢谢。
diyafa | 300 piece | closed SUPPORT | goods/prayer-mat-red | | Red carpets | سجاد أحمر | 红地毯
For an opening that is over. | لافتتاح انتهى. | 开业典礼已结束。
tayba | 9 ton | closed Halal | offers/mango | | Mangoes | مانجو | 芒果
Until next summer. | إلى الصيف القادم. | 明年夏天再说。
bennett | 70 box | closed | goods/fig-jam | | Fig jam | مربى التين | 无花果酱
Sold out in a week. | نفد في أسبوع. | 一周售罄。
noor | 2 ton | closed Halal | offers/coffee | | Coffee beans | حبوب قهوة | 咖啡豆
We chose Gayo. | اخترنا غايو. | 我们选了加幼。`

const HOUR = 3_600_000
/**
 * These three lists sort the words of the third column. A word in none of them is taken for a
 * certificate, so a new customization or patent type has to be added here before a row uses it, or
 * it would be shown among the certificates.
 */
const CUSTOMIZATIONS = ['NONE', 'SUPPORT', 'OEM', 'ODM', 'OEM_ODM']
const PATENTS = ['design', 'invention', 'utility']
/**
 * Words that control a request's visibility or state. They are listed only to keep them out of the
 * certificates; their effect is set in `createSampleRequests`.
 */
const SPECIAL_CASES = ['certified', 'nobody', 'closed']

/**
 * The filter matters for blank columns: splitting an empty text gives one empty word, which would
 * otherwise become a certificate, a drawing name or a country code. With it, a blank column gives
 * an empty list.
 */
const splitWords = (text = '') => text.trim().split(' ').filter(Boolean)

export function createSampleRequests(): PurchaseRequest[] {
  const lines = rows.trim().split('\n')
  return Array.from({ length: lines.length / 2 }, (_, index) => {
    // The first five columns are found by position, so blank ones still need their separators.
    // Everything after them is the product name in several languages, which is joined again
    // because `parseTranslations` expects one text with separators.
    const [code, quantityAndUnit = '', termList, images, origins, ...name] = lines[index * 2]!.split('|')
    // Splits "24 ton" into "24" and "ton", and "500-600 kg" into "500-600" and "kg". The first
    // part has to be lazy: a greedy one would take "200 m2" as a whole for the quantity, since it
    // also ends with a digit. "40" has no unit and gets the empty default. A cell that does not
    // fit, such as a blank one, gives null, and the destructuring throws while the samples are
    // created.
    const [, quantity = '', unit = ''] = /^(.*?\d+)(?: (\w+))?$/.exec(quantityAndUnit.trim())!
    // "OEM Halal ISO_22000" gives the customization "OEM" and the certificates "Halal" and "ISO
    // 22000"; the underscore holds a certificate of two words together until the words are sorted.
    // "OEM_ODM" keeps its underscore, because it is compared and stored unchanged. "CE invention
    // certified" gives the certificate "CE", the patent "invention" and contact details for
    // certified suppliers only.
    const terms = splitWords(termList)
    // Ids and times follow from the row's position. The first row gets id 5001 and is one hour
    // old, the second gets 5002 and is ten hours old, so the table runs from newest to oldest, and
    // a row inserted in the middle changes the ids of all later ones. An unknown company code is
    // not noticed here: `company` would be undefined and fail only when a response is created.
    // "certified" takes precedence if a row also contains "nobody".
    return {
      id: 5001 + index,
      company: companies.find(company => company.code === code!.trim())!,
      name: parseTranslations(name.join('|')),
      description: parseTranslations(lines[index * 2 + 1]!),
      quantity,
      unit,
      customization: terms.find(term => CUSTOMIZATIONS.includes(term)),
      certification: terms
        .filter(term => ![...CUSTOMIZATIONS, ...PATENTS, ...SPECIAL_CASES].includes(term))
        .map(term => term.replace('_', ' ')),
      patent: terms.filter(term => PATENTS.includes(term)),
      contact: terms.includes('certified') ? 'certified' : terms.includes('nobody') ? 'nobody' : 'open',
      images: splitWords(images).map(name => getDrawingUrl(name as Parameters<typeof getDrawingUrl>[0])),
      origins: splitWords(origins),
      time: Date.now() - (index * 9 + 1) * HOUR,
      isClosed: terms.includes('closed'),
    }
  })
}

/** Returns for example "India or Pakistan". */
function formatCountries(codes: string[], language: string) {
  // Country names come from the runtime's language data, so the table needs only two-letter codes.
  // A well-formed but unknown code is returned as it is, while a malformed one throws a
  // RangeError.
  const names = new Intl.DisplayNames([language], { type: 'region' })
  // The disjunction supplies the word for "or" and the separators of the language. A single code
  // gives just the country's name.
  return new Intl.ListFormat(language, { type: 'disjunction' }).format(codes.map(code => names.of(code)!))
}

/**
 * The placeholder marks where the product name goes, because its place differs: it comes first in
 * English and last in Chinese.
 */
const OWN_BRAND_TITLE = parseTranslations('{}, for our own brand | {} بعلامتنا التجارية | 自有品牌{}')

/** Returns a purchase request for a list. */
export function toRequestRow(request: PurchaseRequest, language: string, isFavorite: boolean): TradeLead {
  // Reads `company` once per conversion. For a published request this runs the getter, so each
  // response shows the owner's current certification.
  const {
    id,
    company,
    name,
    description,
    quantity,
    unit,
    customization,
    certification,
    patent,
    images,
    time,
    isClosed,
  } = request
  // Used for both the publishing and the creation time, since a request stores only one.
  const date = new Date(time).toISOString()
  // The owner's fields are spread after `id`, so `toOwnerFields` must not return an `id` of its
  // own; the fields below the spread win over owner fields of the same name. The lists of
  // certificates, patents and images are the request's own arrays, not copies, so changing them in
  // a response would change the stored request. `otherOrders` stays empty in lists and is replaced
  // by `toRequestDetail`.
  return {
    id,
    ...toOwnerFields(company, language),
    orgType: company.kind,
    destinationCountry: company.country,
    productName: translate(name, language),
    description: translate(description, language),
    quantity,
    unit,
    customization,
    certification,
    patent,
    images,
    publishTime: date,
    createTime: date,
    status: isClosed ? 'CLOSED' : 'ACTIVE',
    favorite: isFavorite,
    otherOrders: [],
  }
}

/** The viewer of a request: a guest, a signed-in user, or a certified supplier. */
export type Viewer = 'guest' | 'user' | 'supplier'

/** Returns a request's details; the contact details only if the viewer may see them. */
export function toRequestDetail(
  request: PurchaseRequest,
  others: PurchaseRequest[],
  viewer: Viewer,
  language: string,
  isFavorite: boolean,
  isFollowed: boolean,
): TradeLead {
  // The default lets the prefix test below work for requests without a customization.
  const { company, name, customization = '', origins, time, contact } = request
  // Guests never see the contact details. Signed-in users and suppliers see those of "open"
  // requests, only suppliers see those of "certified" ones, and "nobody" matches neither
  // condition, so it hides them from every viewer.
  const isVisible = viewer !== 'guest' && (contact === 'open' || (contact === 'certified' && viewer === 'supplier'))
  // The row comes first so that later fields can replace its values: a guest gets the status
  // "guest" even for a closed request. Conditions that are false add no field. The prefix "O"
  // matches OEM, ODM and OEM_ODM, but not NONE or SUPPORT, so only those three get the own-brand
  // title. The hint to get certified goes to guests and users alike, but only for "certified"
  // requests. `others` is shown as passed in, so the caller has to leave out the request itself.
  return {
    ...toRequestRow(request, language, isFavorite),
    ...(customization.startsWith('O') && {
      title: translate(OWN_BRAND_TITLE, language).replace('{}', translate(name, language)),
    }),
    originPlace: origins.length ? formatCountries(origins, language) : undefined,
    validUntil: request.deadline ?? new Date(time + 50 * 24 * HOUR).toISOString(),
    follow: isFollowed,
    ...(viewer === 'guest' && { status: 'guest' }),
    ...(isVisible
      ? {
          contactStatus: 'FULL_VISIBLE',
          phone: company.phone,
          email: `sourcing@${company.site}`,
          wechat: company.code.length % 2 ? `${company.code}_trade` : undefined,
        }
      : contact === 'certified' && { contactStatus: 'HIDDEN_GO_CERTIFY' }),
    otherOrders: others.map(other => ({
      id: other.id,
      thumb: other.images[0],
      title: translate(other.name, language),
      createdAt: new Date(other.time).toISOString(),
      quantity: other.quantity,
      unit: other.unit,
    })),
  }
}
