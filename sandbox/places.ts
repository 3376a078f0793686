/*
 * Turns one text table into a map of destinations when the module is loaded. The table is cut into
 * blocks, one for each destination, and `read` makes each block a pair of key and `Place` from
 * which the map is built. The first line of a block gives the name, slogan and drawing, and the
 * marked lines below it give the sights, restaurants and hotel. Columns are told apart by position
 * alone, so one column too few or too many shifts those after it. Importers share the resulting
 * objects, so a change made through one of them is seen by the others.
 */
import { parseTranslations, type TranslatedText } from './texts'

/**
 * Destinations of the tours: key | name | slogan | drawing
 * - a sight | hours
 * @ restaurant | cuisine
 * # accommodation
 */
const rows = `
istanbul | Istanbul | إسطنبول | 伊斯坦布尔 | Two continents, one call to prayer | قارتان وأذان واحد | 两大洲，同一声宣礼 | istanbul
- Bosphorus by ferry | البوسفور بالعبّارة | 乘渡轮游博斯普鲁斯 | 2
- Blue Mosque and Grand Bazaar | الجامع الأزرق والبازار الكبير | 蓝色清真寺与大巴扎 | 4
- Topkapı Palace | قصر توب كابي | 托普卡帕宫 | 3
- Coloured houses of Balat | بيوت بلاط الملوّنة | 巴拉特彩色小屋 | 2
@ Seven Hills | Turkish | تركي | 土耳其菜
@ Zeytin Sofrası | Ottoman home cooking | مطبخ عثماني منزلي | 奥斯曼家常菜
# Hotel Çınar, Sultanahmet
cappadocia | Cappadocia | كابادوكيا | 卡帕多奇亚 | Balloons over stone chimneys | مناطيد فوق مداخن الحجر | 石柱上空的热气球 | cappadocia
- Balloons at sunrise | المناطيد مع الشروق | 日出热气球 | 3
- Underground city of Kaymaklı | مدينة كايماكلي تحت الأرض | 凯马克利地下城 | 2
- Walk through the Rose Valley | نزهة في وادي الورود | 玫瑰谷徒步 | 3
- Potters of Avanos | خزّافو أفانوس | 阿瓦诺斯陶艺 | 2
@ Testi Evi | Clay-pot kebab | كباب الجرّة | 瓦罐烤肉
# Cave House Nar, Göreme
xian | Xi’an | شيآن | 西安 | Where the Silk Road sat down to eat | حيث جلس طريق الحرير ليأكل | 丝绸之路落座的餐桌 | xian
- Great Mosque of Xi’an | مسجد شيآن الكبير | 化觉巷清真大寺 | 2
- City wall by bicycle | سور المدينة بالدراجة | 骑行古城墙 | 2
- Muslim Quarter after dark | الحي الإسلامي ليلاً | 回民街夜市 | 3
- Terracotta Army | جيش الطين | 兵马俑 | 4
@ 老马家泡馍 | Lamb and bread soup | حساء الضأن والخبز | 羊肉泡馍
@ 兄弟灌汤包子 | Soup dumplings | زلابية بالحساء | 灌汤包
# Drum Tower Garden Hotel
dunhuang | Dunhuang | دونهوانغ | 敦煌 | Dunes, caravanserais and stars | كثبان وخانات ونجوم | 沙丘、驿站与星空 | silkroad
- Camels at sunset | الجمال عند الغروب | 日落驼队 | 2
- Crescent Lake | بحيرة الهلال | 月牙泉 | 2
- Painted caves of Mogao | كهوف موغاو المرسومة | 莫高窟 | 4
- Night market of Shazhou | سوق شاتشو الليلي | 沙洲夜市 | 2
@ 马家黄面馆 | Hand-pulled noodles | معكرونة مسحوبة باليد | 手工拉面
# Desert Star Camp
kl | Kuala Lumpur | كوالالمبور | 吉隆坡 | Towers, hawkers and prayer rooms everywhere | أبراج وباعة طعام ومصلّيات في كل مكان | 高塔、小吃与随处可见的祈祷室 | kualalumpur
- Twin towers and their park | البرجان التوأمان وحديقتهما | 双子塔与城中公园 | 3
- National Mosque | المسجد الوطني | 国家清真寺 | 1
- Kampung Baru by night | كامبونغ بارو ليلاً | 甘榜峇鲁夜行 | 3
- Islamic Arts Museum | متحف الفنون الإسلامية | 伊斯兰艺术博物馆 | 2
@ Nasi Lemak Mak Limah | Malay | ماليزي | 马来菜
@ Zakir & Sons | Banana leaf | طعام على ورق الموز | 香蕉叶饭
# Melati Suites, Bukit Bintang
langkawi | Langkawi | لنكاوي | 兰卡威 | Warm water, quiet beaches | ماء دافئ وشواطئ هادئة | 温暖海水，安静沙滩 | langkawi
- Mangroves by boat | غابات المانغروف بالقارب | 乘船看红树林 | 3
- Cable car and sky bridge | التلفريك وجسر السماء | 缆车与天空之桥 | 3
- Island of the Pregnant Maiden | جزيرة دايانغ بونتينغ | 孕妇岛 | 4
- Beach of Tanjung Rhu | شاطئ تانجونغ رو | 丹绒鲁海滩 | 3
@ Warung Pantai | Grilled fish | سمك مشوي | 烤鱼
# Rumah Kelapa Resort
sarajevo | Sarajevo | سراييفو | 萨拉热窝 | Coffee, copper and green hills | قهوة ونحاس وتلال خضراء | 咖啡、铜器与青山 | sarajevo
- Old bazaar of Baščarşija | سوق باشتشارشيا القديم | 巴什察尔希亚老市集 | 3
- Gazi Husrev-beg Mosque | جامع غازي خسرو بك | 格兹·胡色雷·贝格清真寺 | 1
- Tunnel of Hope | نفق الأمل | 希望隧道 | 2
- Mount Trebević by cable car | جبل تريبيفيتش بالتلفريك | 乘缆车上特雷贝维奇山 | 3
@ Ćevabdžinica Sofra | Ćevapi | تشيفابي | 切巴契契烤肉
# Pansion Miljacka
mostar | Mostar | موستار | 莫斯塔尔 | A bridge that people leap from | جسر يقفز الناس منه | 有人跃下的古桥 | mostar
- Old Bridge | الجسر القديم | 莫斯塔尔古桥 | 2
- Dervish house of Blagaj | تكية بلاغاي | 布拉加伊苦修院 | 2
- Waterfalls of Kravica | شلالات كرافيتسا | 克拉维采瀑布 | 4
- Crooked Bridge market | سوق الجسر المعوج | 弯桥市集 | 1
@ Hindin Han | River trout | تراوت النهر | 河鳟鱼
# Hotel Stari Most
samarkand | Samarkand | سمرقند | 撒马尔罕 | Blue domes, long shadows | قباب زرقاء وظلال طويلة | 蓝色穹顶，悠长光影 | samarkand
- Registan at dawn | ريجستان فجراً | 清晨的雷吉斯坦 | 3
- Shah-i-Zinda | شاه زنده | 夏伊辛达 | 2
- Imam al-Bukhari’s tomb | ضريح الإمام البخاري | 布哈里伊玛目陵 | 3
- Siyob Bazaar | بازار سياب | 西亚布巴扎 | 2
@ Samarqand Osh Markazi | Plov | بلوف | 手抓饭
# Registan Courtyard House
dubai | Dubai | دبي | 迪拜 | The creek, the dunes, the tallest view | الخور والكثبان وأعلى إطلالة | 河湾、沙丘与最高处 | dubai
- Old creek by abra | الخور القديم بالعبرة | 乘木船游老河湾 | 2
- Dunes at sunset | الكثبان عند الغروب | 日落沙丘 | 5
- Al Fahidi quarter | حي الفهيدي | 法希迪老城区 | 2
- Museum of the Future | متحف المستقبل | 未来博物馆 | 3
@ Lantern & Pearl | Emirati | إماراتي | 阿联酋菜
# Al Seef Heritage Hotel
cairo | Cairo | القاهرة | 开罗 | A thousand minarets and three pyramids | ألف مئذنة وثلاثة أهرامات | 千座宣礼塔与三座金字塔 | cairo
- Pyramids of Giza | أهرامات الجيزة | 吉萨金字塔 | 4
- Al-Azhar and Khan el-Khalili | الأزهر وخان الخليلي | 爱资哈尔与汗哈利利 | 3
- Felucca on the Nile | فلوكة على النيل | 尼罗河三桅帆船 | 2
- Citadel of Saladin | قلعة صلاح الدين | 萨拉丁城堡 | 2
@ Beit el Ful | Egyptian breakfast | فطور مصري | 埃及早餐
# Nile Garden Hotel
marrakesh | Marrakesh | مراكش | 马拉喀什 | Red walls, mint tea and snow behind | أسوار حمراء وشاي بالنعناع وثلج في الخلف | 红墙、薄荷茶与远处的雪 | marrakesh
- Jemaa el-Fna at night | ساحة جامع الفنا ليلاً | 夜晚的德吉玛广场 | 2
- Ben Youssef Madrasa | مدرسة ابن يوسف | 本·优素福学院 | 2
- Day in the Atlas | يوم في الأطلس | 阿特拉斯山一日 | 7
- Gardens of Majorelle | حدائق ماجوريل | 马约尔花园 | 2
@ Dar Zitoun | Tagine | طاجين | 塔吉锅
# Riad Yasmine
makkah | Makkah | مكة المكرمة | 麦加 | The journey of a lifetime, unhurried | رحلة العمر على مهل | 一生之旅，从容不迫 | makkah
- Umrah with a guide | العمرة مع مرشد | 向导陪同副朝 | 5
- Jabal al-Nour | جبل النور | 光明山 | 3
- Mina, Muzdalifah and Arafat | منى ومزدلفة وعرفات | 米纳、穆兹达里法与阿拉法特 | 4
- Clock tower museum | متحف برج الساعة | 钟楼博物馆 | 2
@ Bayt al-Hijaz | Hijazi | حجازي | 希贾兹菜
# Haram View Towers
madinah | Madinah | المدينة المنورة | 麦地那 | Days that end at the green dome | أيام تنتهي عند القبة الخضراء | 在绿顶之下结束的一天 | madinah
- Prophet’s Mosque | المسجد النبوي | 先知清真寺 | 4
- Quba Mosque | مسجد قباء | 库巴清真寺 | 2
- Mount Uhud | جبل أحد | 吴侯德山 | 2
- Date farms | مزارع التمور | 椰枣园 | 2
@ Nakhla | Rice and lamb | أرز ولحم | 羊肉饭
# Taibah Garden Hotel
petra | Petra | البتراء | 佩特拉 | A city carved into roses of stone | مدينة منحوتة في ورد الحجر | 刻在玫瑰石中的城 | petra
- Treasury through the Siq | الخزنة عبر السيق | 穿过蛇道见卡兹尼 | 4
- Night in Wadi Rum | ليلة في وادي رم | 瓦迪拉姆之夜 | 6
- Monastery steps | درج الدير | 修道院石阶 | 3
- Dead Sea | البحر الميت | 死海 | 3
@ Um Sami | Mansaf | منسف | 曼萨夫
# Bedouin Stars Camp
granada | Granada | غرناطة | 格拉纳达 | Water, oranges and the last palace | ماء وبرتقال وآخر القصور | 流水、橙树与最后的宫殿 | granada
- Alhambra | قصر الحمراء | 阿尔罕布拉宫 | 4
- Albaicín and its mosque | حي البيازين ومسجده | 阿尔拜辛与清真寺 | 2
- Great Mosque of Córdoba | الجامع الكبير في قرطبة | 科尔多瓦大清真寺 | 5
- Olive mill | معصرة زيتون | 橄榄油坊 | 2
@ Mesón Andalús | Andalusian, halal | أندلسي حلال | 清真安达卢西亚菜
# Carmen de la Alcubilla
baku | Baku | باكو | 巴库 | Fire under the ground, tea above it | نار تحت الأرض وشاي فوقها | 地下有火，地上有茶 | baku
- Flame towers and old town | أبراج اللهب والمدينة القديمة | 火焰塔与老城 | 3
- Burning mountain of Yanar Dağ | جبل يانار داغ المشتعل | 燃烧的亚纳尔达格 | 2
- Mud volcanoes of Gobustan | براكين قوبوستان الطينية | 戈布斯坦泥火山 | 4
- Carpet museum | متحف السجاد | 地毯博物馆 | 2
@ Çay Evi Şirvan | Azerbaijani | أذربيجاني | 阿塞拜疆菜
# Icherisheher Boutique
tokyo | Tokyo | طوكيو | 东京 | Neon nights, halal ramen | ليالي النيون ورامن حلال | 霓虹之夜，清真拉面 | tokyo
- Asakusa by rickshaw | أساكوسا بالركشة | 人力车游浅草 | 2
- Mount Fuji and the lakes | جبل فوجي والبحيرات | 富士山与湖区 | 8
- Tokyo Camii | جامع طوكيو | 东京清真寺 | 1
- Shibuya from above | شيبويا من الأعلى | 俯瞰涩谷 | 2
@ ラーメン光 | Halal ramen | رامن حلال | 清真拉面
# Sumida Riverside Inn
yogyakarta | Yogyakarta | يوغياكارتا | 日惹 | Batik, a volcano and Java coffee | باتيك وبركان وقهوة جاوة | 蜡染、火山与爪哇咖啡 | yogyakarta
- Merapi by jeep at sunrise | ميرابي بالجيب مع الشروق | 日出吉普游默拉皮 | 4
- Batik workshop | ورشة باتيك | 蜡染工坊 | 3
- Sultan’s palace | قصر السلطان | 苏丹王宫 | 2
- Caves of Jomblang | كهوف جومبلانغ | 琼布朗洞穴 | 4
@ Gudeg Bu Sri | Gudeg | غوديغ | 木菠萝饭
# Omah Joglo
hunza | Hunza | هونزا | 洪扎 | Apricots under seven thousand metres | مشمش تحت سبعة آلاف متر | 七千米雪峰下的杏花 | hunza
- Baltit Fort | قلعة بلتت | 巴尔蒂特堡 | 2
- Attabad Lake by boat | بحيرة عطاآباد بالقارب | 乘船游阿塔巴德湖 | 3
- Passu cones | قمم باسو | 帕苏锥峰 | 4
- Eagle’s Nest at dawn | عش النسر فجراً | 清晨的鹰巢 | 2
@ Café de Altit | Hunza home cooking | طبخ هونزا المنزلي | 洪扎家常菜
# Karakoram View Lodge
zanzibar | Zanzibar | زنجبار | 桑给巴尔 | Cloves on the wind, white sand below | قرنفل في الريح ورمل أبيض | 风中丁香，脚下白沙 | zanzibar
- Stone Town | المدينة الحجرية | 石头城 | 3
- Spice farm | مزرعة توابل | 香料园 | 3
- Dhow to the sandbank | مركب شراعي إلى الشط الرملي | 单桅帆船去沙洲 | 5
- Jozani forest | غابة جوزاني | 乔扎尼森林 | 2
@ Mama Aisha | Swahili | سواحيلي | 斯瓦希里菜
# Kiwengwa Palm Houses
muscat | Muscat | مسقط | 马斯喀特 | Frankincense, forts and green water | لبان وقلاع وماء أخضر | 乳香、古堡与碧水 | muscat
- Sultan Qaboos Grand Mosque | جامع السلطان قابوس الأكبر | 苏丹卡布斯大清真寺 | 2
- Wadi Shab | وادي شاب | 沙布峡谷 | 6
- Fort of Nizwa | قلعة نزوى | 尼兹瓦古堡 | 3
- Dolphins off the coast | الدلافين قرب الساحل | 近海看海豚 | 3
@ Bait Al Luban | Omani | عُماني | 阿曼菜
# Muttrah Corniche Hotel`

/**
 * Comes from a "- " line, whose first three columns are the name in English, Arabic and Chinese
 * and whose fourth is the number of hours.
 */
interface Sight {
  name: TranslatedText
  /**
   * Converted with `Number`, so a line without a fourth column gives NaN rather than 0. The table
   * uses whole numbers from 1 to 8.
   */
  hours: number
}
/**
 * The key is not part of the object: it exists only as the key in `places`, so code that passes a
 * `Place` on must pass the key separately if it is needed later.
 */
export interface Place {
  name: TranslatedText
  slogan: TranslatedText
  /**
   * Has its own column because it can differ from the key: `dunhuang` uses the drawing `silkroad`.
   * It is empty if the head line ends before this column.
   */
  drawing: string
  /**
   * In the order of the table; an empty list if the block has no "- " line.
   */
  sights: Sight[]
  /**
   * Only the cuisine is translated. The name is a single string shown as written, in whatever
   * script the table has, such as "老马家泡馍" for `xian`.
   */
  restaurants: { name: string; cuisine: TranslatedText }[]
  /**
   * One untranslated string, which may contain commas, as in "Hotel Çınar, Sultanahmet". It is
   * empty if the block has no "# " line.
   */
  hotel: string
}

/**
 * Parses one block into the pair of key and value that the `Map` constructor expects. The marked
 * lines may stand in any order among themselves, because each kind is collected separately, but
 * the head line must come first. A line that starts with none of the three marks is ignored
 * without an error.
 */
const read = (block: string): [string, Place] => {
  // The default satisfies the type check on array access; `split` returns at least one element,
  // even for an empty block.
  const [head = '', ...rest] = block.split('\n')
  // The table's "name" and "slogan" take three columns each, which makes eight in all. For
  // `petra`, `en` is "Petra", `moodEn` is "A city carved into roses of stone" and `view` is the
  // last column, "petra". Only the key and the drawing have defaults: a missing translation would
  // reach `parseTranslations` as the word "undefined".
  const [key = '', en, ar, zh, moodEn, moodAr, moodZh, view = ''] = head.split(' | ')
  // Finds the lines of one kind and splits them into columns. The mark includes its space, so
  // `slice(2)` removes exactly the mark: "@ Um Sami | Mansaf | منسف | 曼萨夫" becomes "Um Sami"
  // followed by three cuisine texts. The separator includes its spaces too, so a bare "|" does not
  // start a new column.
  const getLines = (mark: string) => rest.filter(line => line.startsWith(mark)).map(line => line.slice(2).split(' | '))
  // The columns are joined again with " | " because `parseTranslations` receives its texts as one
  // string. For sights this takes columns 0 to 2 and leaves the hours out; for restaurants it
  // takes everything after the name. Of several "# " lines, only the first is used.
  return [
    key,
    {
      name: parseTranslations(`${en} | ${ar} | ${zh}`),
      slogan: parseTranslations(`${moodEn} | ${moodAr} | ${moodZh}`),
      drawing: view,
      sights: getLines('- ').map(line => ({
        name: parseTranslations(line.slice(0, 3).join(' | ')),
        hours: Number(line[3]),
      })),
      restaurants: getLines('@ ').map(([name = '', ...cuisine]) => ({
        name,
        cuisine: parseTranslations(cuisine.join(' | ')),
      })),
      hotel: getLines('# ')[0]?.[0] ?? '',
    },
  ]
}

/**
 * The split happens at a line break followed by a key and " |"; the lookahead leaves the key in
 * its block. Marked lines do not match, as "-", "@" and "#" are not word characters. A new key
 * must therefore consist of ASCII letters, digits or underscores: with a hyphen, its lines would
 * join the previous destination. Without `trim`, the line break at the start of the table would
 * produce an extra entry with an empty key. The map keeps the table's order, and a repeated key
 * replaces the earlier value.
 */
export const places = new Map(
  rows
    .trim()
    .split(/\n(?=\w+ \|)/)
    .map(read),
)
