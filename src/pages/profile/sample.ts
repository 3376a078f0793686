const picture = (name: string) => `/static/images/profile/${name}.jpg`

/** A food blogger, to show what a personal homepage could look like. */
export const userInfo = {
  avatar: picture('avatar'),
  nickname: '清真小厨娘',
  signature: '走遍大街小巷，只为一口地道的清真味道。',
  followingCount: 128,
  fansCount: 3560,
  likeCount: 8920,
}

export const noteList = [
  { id: 1, coverImage: picture('biryani'), title: '一锅香料饭，满屋都是香' },
  { id: 2, coverImage: picture('noodles'), title: '兰州街头的清晨第一碗面' },
  { id: 3, coverImage: picture('falafel'), title: '外脆里嫩的鹰嘴豆丸子' },
  { id: 4, coverImage: picture('dumplings'), title: '羊肉胡萝卜馅饺子' },
  { id: 5, coverImage: picture('salad'), title: '夏天的快手沙拉' },
  { id: 6, coverImage: picture('tea'), title: '薄荷茶的三种泡法' },
]

export const likeList = [
  { image: picture('kebab'), title: '炭火羊排' },
  { image: picture('pancakes'), title: '蜂蜜松饼' },
  { image: picture('tea'), title: '午后红茶' },
]

export const favoriteList = [
  { image: picture('dumplings'), title: '西安清真饺子馆' },
  { image: picture('biryani'), title: '周末做香料饭' },
]
