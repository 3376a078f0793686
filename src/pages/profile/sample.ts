const getPictureUrl = (name: string) => `/static/images/profile/${name}.jpg`

/** Sample data: the user of the profile page, a food blogger. */
export const userInfo = {
  avatar: getPictureUrl('avatar'),
  nickname: '清真小厨娘',
  signature: '走遍大街小巷，只为一口地道的清真味道。',
  followingCount: 128,
  fansCount: 3560,
  likeCount: 8920,
}

/** The posts of the sample user. */
export const noteList = [
  { id: 1, coverImage: getPictureUrl('biryani'), title: '一锅香料饭，满屋都是香' },
  { id: 2, coverImage: getPictureUrl('noodles'), title: '兰州街头的清晨第一碗面' },
  { id: 3, coverImage: getPictureUrl('falafel'), title: '外脆里嫩的鹰嘴豆丸子' },
  { id: 4, coverImage: getPictureUrl('dumplings'), title: '羊肉胡萝卜馅饺子' },
  { id: 5, coverImage: getPictureUrl('salad'), title: '夏天的快手沙拉' },
  { id: 6, coverImage: getPictureUrl('tea'), title: '薄荷茶的三种泡法' },
]

/** The posts that the sample user likes. */
export const likeList = [
  { image: getPictureUrl('kebab'), title: '炭火羊排' },
  { image: getPictureUrl('pancakes'), title: '蜂蜜松饼' },
  { image: getPictureUrl('tea'), title: '午后红茶' },
]

/** The posts that the sample user has saved. */
export const favoriteList = [
  { image: getPictureUrl('dumplings'), title: '西安清真饺子馆' },
  { image: getPictureUrl('biryani'), title: '周末做香料饭' },
]
