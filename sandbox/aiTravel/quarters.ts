/*
 * Turns a block of text into a list of cities, each with its districts and the activities possible
 * there. The text is taken apart from the outside in: first into cities, then into districts at "-
 * ", then into activities at "+ ". Each level leaves its own head line as the first piece, whose
 * fields are separated by " | ". This happens once, when the module is loaded, and all importers
 * share the resulting objects. Nothing is validated, so a line in the wrong form ends up as wrong
 * values rather than an error.
 */
import { getDrawingUrl } from '../drawings'
import { parseTranslations, type TranslatedText } from '../texts'

/**
 * Cities for which the assistant can plan single days: key in `places` | id in `cities`
 * - sight | district | position | picture
 * + activity
 */
const rows = `
istanbul | 3
- Hagia Sophia | آيا صوفيا | 圣索菲亚 | Sultanahmet | السلطان أحمد | 苏丹艾哈迈德 | 41.0086 28.9802 | views/istanbul
+ Morning visit, before the groups | زيارة صباحية قبل المجموعات | 趁团队未到的清晨参观
+ Friday prayer at the Blue Mosque | صلاة الجمعة في الجامع الأزرق | 在蓝色清真寺做主麻
- Balat | بلاط | 巴拉特 | Golden Horn | القرن الذهبي | 金角湾 | 41.0290 28.9480 | views/balat
+ Coloured houses and a pottery hour | بيوت ملوّنة وساعة مع الفخار | 彩色小屋与一小时陶艺
- Üsküdar | أسكودار | 于斯屈达尔 | By ferry from Eminönü | بالعبّارة من أمينونو | 从艾米诺努乘渡轮 | 41.0256 29.0158 | views/uskudar
+ Tea by the Maiden’s Tower at sunset | شاي قرب برج الفتاة عند الغروب | 日落时在少女塔旁喝茶
- Kadıköy | كاديكوي | 卡德柯伊 | Market quarter | حي السوق | 集市街区 | 40.9903 29.0290 | views/kadikoy
+ Tasting walk: olives, cheese, halva | جولة تذوّق: زيتون وجبن وحلاوة | 边走边尝：橄榄、奶酪、哈尔瓦
- Süleymaniye | السليمانية | 苏莱曼尼耶 | Fatih | الفاتح | 法提赫 | 41.0162 28.9640 | album/istanbul~2~600x450
+ Midday prayer, then beans and rice across the square | صلاة الظهر ثم فاصولياء وأرز في الجهة المقابلة | 晌礼后到广场对面吃豆子饭
+ The Grand Bazaar by its side doors | البازار الكبير من أبوابه الجانبية | 从侧门走进大巴扎
- Eyüp | أيوب | 埃于普 | Up the Golden Horn | أعلى القرن الذهبي | 金角湾上游 | 41.0480 28.9336 | album/istanbul~5~600x450
+ Cable car to the tea garden on the hill | بالتلفريك إلى حديقة الشاي على التل | 乘缆车上山喝茶
- Büyükada | بويوك أدا | 大岛 | Princes’ Islands | جزر الأميرات | 王子群岛 | 40.8740 29.1290 | album/istanbul~8~600x450
+ Around the island by bicycle | حول الجزيرة بالدراجة | 骑车环岛
+ A swim where the pines end | سباحة حيث تنتهي أشجار الصنوبر | 在松林尽头下海
kl | 2
- Twin towers | البرجان التوأمان | 双子塔 | KLCC | مركز المدينة | 市中心 | 3.1579 101.7116 | views/kualalumpur
+ The bridge between them, first thing in the morning | الجسر بينهما مع أول الصباح | 清晨第一批登上天桥
+ Fountains and a playground in the park | نوافير وملعب في الحديقة | 公园里的喷泉与游乐场
- Kampung Baru | كامبونغ بارو | 甘榜峇鲁 | The old village | القرية القديمة | 老村落 | 3.1640 101.7050 | album/kualalumpur~3~600x450
+ Nasi lemak where the city eats it | ناسي ليماك حيث يأكله أهل المدينة | 去当地人吃的椰浆饭摊
- National Mosque | المسجد الوطني | 国家清真寺 | Lake Gardens | حدائق البحيرة | 湖滨公园 | 3.1418 101.6917 | album/kualalumpur~1~600x450
+ Midday prayer under the umbrella roof | صلاة الظهر تحت السقف المظلّة | 在伞形屋顶下做晌礼
+ Islamic Arts Museum, with room for prams | متحف الفنون الإسلامية، ويتسع لعربات الأطفال | 伊斯兰艺术博物馆，婴儿车也方便
- Pasar Seni | باسار سني | 中央艺术坊 | Riverside | ضفة النهر | 河畔 | 3.1458 101.6953 | album/kualalumpur~5~600x450
+ Batik, kites and a drawing lesson | باتيك وطائرات ورقية ودرس رسم | 蜡染、风筝与绘画课
- Titiwangsa | تيتيوانغسا | 蒂蒂旺沙 | By the lake | عند البحيرة | 湖边 | 3.1781 101.7060 | album/kualalumpur~6~600x450
+ Pedal boats and the skyline at dusk | قوارب بالدواسات وأفق المدينة عند الغسق | 脚踏船与暮色天际线
- Putrajaya | بوتراجايا | 布城 | Half an hour south | نصف ساعة جنوباً | 向南半小时 | 2.9360 101.6890 | album/kualalumpur~8~600x450
+ The rose-coloured mosque from the water | المسجد الوردي من الماء | 从水上看粉红清真寺
- Kepong forest | غابة كيبونغ | 甲洞森林 | Edge of the city | طرف المدينة | 城市边缘 | 3.2360 101.6340 | album/langkawi~2~600x450
+ A walk among the treetops | نزهة بين رؤوس الأشجار | 树冠步道
dubai | 4
- Al Fahidi | الفهيدي | 法希迪 | Old town | المدينة القديمة | 老城 | 25.2637 55.2972 | views/dubai
+ Wind towers before the heat | البراجيل قبل الحر | 趁天热之前看风塔
+ Camel-milk ice cream in a courtyard | مثلجات بحليب الإبل في الفناء | 庭院里的骆驼奶冰淇淋
- Deira souks | أسواق ديرة | 德拉老市集 | Across the creek | عبر الخور | 河湾对岸 | 25.2690 55.3020 | album/dubai~3~600x450
+ Over by wooden boat, for one dirham | بالعبرة مقابل درهم واحد | 一迪拉姆乘木船过河
- Jumeirah Mosque | مسجد جميرا | 朱美拉清真寺 | By the beach | قرب الشاطئ | 海滩旁 | 25.2338 55.2655 | album/dubai~2~600x450
+ A morning tour with coffee and dates | جولة صباحية مع قهوة وتمر | 清晨导览，配咖啡与椰枣
+ Then the beach, with shade for children | ثم الشاطئ مع ظل للأطفال | 然后去有遮阴的亲子海滩
- Downtown | وسط المدينة | 市中心 | Under the tallest tower | تحت أعلى برج | 最高塔下 | 25.1972 55.2744 | album/dubai~5~600x450
+ Fountains after the evening prayer | النوافير بعد صلاة المغرب | 昏礼后看喷泉
- Zabeel Park | حديقة زعبيل | 扎比尔公园 | Karama | الكرامة | 卡拉马 | 25.2355 55.3003 | album/dubai~6~600x450
+ Old and new town through one frame | المدينة القديمة والجديدة في إطار واحد | 透过画框看新旧两城
- Marina | المرسى | 码头区 | South coast | الساحل الجنوبي | 南岸 | 25.0805 55.1403 | album/dubai~8~600x450
+ By tram along the water, grilled fish at the end | بالترام على الماء، وسمك مشوي في النهاية | 乘有轨电车沿海而行，终点吃烤鱼
- Al Qudra | القدرة | 库德拉 | Desert lakes | بحيرات الصحراء | 沙漠湖区 | 24.8380 55.3750 | album/muscat~4~600x450
+ Flamingos at sunset, stars after dinner | طيور النحام عند الغروب والنجوم بعد العشاء | 日落看火烈鸟，饭后看星星`

/** A district of a city with enough sights for one day. */
export interface District {
  /**
   * The sight itself, such as Balat, while districtName says where it is, such as Golden Horn.
   */
  name: TranslatedText
  districtName: TranslatedText
  /**
   * Degrees, written in the text as "latitude longitude" with a space between them.
   */
  latitude: number
  longitude: number
  /**
   * A finished URL, not the name that stands in the text.
   */
  picture: string
  /**
   * In the order of the text; each sample district has one or two.
   */
  activities: TranslatedText[]
}

export interface PlannableCity {
  /**
   * The word at the start of the city's block, such as kl; it must match the key used in `places`.
   */
  key: string
  /**
   * The number after the key, which refers to an entry in `cities`.
   */
  cityId: number
  districts: District[]
}

/**
 * Names that start with views/ are drawings and keep that prefix for the lookup. Others are
 * photos: album/istanbul~2~600x450 becomes /pictures/album/istanbul~2~600x450.jpg.
 */
const getPictureUrl = (name: string) =>
  name.startsWith('views/') ? getDrawingUrl(name as `views/${string}`) : `/pictures/${name}.jpg`

/**
 * Expects a block whose leading "- " has already been removed by the split into districts. The
 * first piece is the head, and the pieces after it are activities without their "+ ".
 */
function parseDistrict(block: string): District {
  const [head = '', ...activities] = block.split('\n+ ')
  // Eight fields by position: three translations of the name, three of the place, then position
  // and picture. A translation left out shifts everything after it, so a text without a
  // translation still needs its field.
  const [en, ar, zh, whereEn, whereAr, whereZh, position = '', picture = ''] = head.split(' | ')
  // For Balat, "41.0290 28.9480" gives latitude 41.029 and longitude 28.948. An empty position
  // would give latitude 0 and longitude NaN.
  const [latitude, longitude] = position.split(' ')
  // The translations were separated by the same " | " as the fields, so they are put together
  // again in groups of three for parseTranslations.
  return {
    name: parseTranslations(`${en} | ${ar} | ${zh}`),
    districtName: parseTranslations(`${whereEn} | ${whereAr} | ${whereZh}`),
    latitude: Number(latitude),
    longitude: Number(longitude),
    picture: getPictureUrl(picture),
    activities: activities.map(parseTranslations),
  }
}

/**
 * A city starts at a newline followed by a word, " | " and a digit; lines with "- " or "+ " cannot
 * match. The trim is needed because the text begins with a newline: without it the split would
 * give an empty first block, and so a city with an empty key and the id NaN.
 */
export const plannableCities = rows
  .trim()
  .split(/\n(?=\w+ \| \d)/)
  .map((block): PlannableCity => {
    // The newline is part of the separator, so a hyphen inside a text does not split it. The block
    // of kl gives the head "kl | 2" and seven districts.
    const [head = '', ...districts] = block.split('\n- ')
    const [key = '', cityId] = head.split(' | ')
    return { key, cityId: Number(cityId), districts: districts.map(parseDistrict) }
  })
