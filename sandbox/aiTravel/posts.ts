/*
 * Keeps travel posts, their comments and their likes in memory and answers the requests that read
 * or change them. The sample text is parsed into two flat lists when the feature is set up; a
 * comment points to its post by postId and to the comment it answers by parentId. Requests about
 * one post look it up first, which refuses unknown ids, and then turn the stored records into a
 * response in the caller's language. All state lives in the closure of the feature, so setting it
 * up again starts from the samples.
 */
import { getDrawingUrl } from '../drawings'
import { refuse, type Call } from '../protocol'
import { translate, parseTranslations, type TranslatedText } from '../texts'
import { allowGuests, type Feature } from '../world'
import { paginateFromZero } from './paging'

const HOUR = 3_600_000

/**
 * Display name and picture name by key. The sample rows refer to these keys and the parser only
 * casts them, so a key that is used there but missing here makes getAuthor throw. An empty picture
 * name is passed on as an empty avatarUrl.
 */
const AUTHORS = {
  hanan: ['Hanan Idris', 'woman-with-headscarf-light'],
  siti: ['Siti Aisyah', 'woman-with-headscarf-medium'],
  mehmet: ['Mehmet Kaya', 'man-beard-light'],
  lin: ['林小雨', 'woman-curly-hair-light'],
  yusuf: ['Yusuf Mansoor', 'man-beard-medium-dark'],
  zara: ['Zara Malik', ''],
} as const
type AuthorKey = keyof typeof AUTHORS

/**
 * Sample posts: author | hours ago | likes | views | pictures
 * = title
 * : paragraph
 * > author | hours ago | comment; indented if it is a reply to the previous one
 */
const rows = `
hanan | 121 | 128 | 2416 | cappadocia album/cappadocia~1~900x1100 album/cappadocia~3~900x1100 album/cappadocia~5~900x1100
= Sunrise over Göreme, and tea for five | شروق فوق غوريمه وشاي لخمسة | 格雷梅日出，五杯茶
: We got up at four, prayed Fajr on the terrace, and then the sky filled with colour. The children counted 87 balloons. | استيقظنا في الرابعة وصلّينا الفجر على الشرفة، ثم امتلأت السماء بالألوان. عدّ الأطفال 87 منطاداً. | 我们四点起床，在露台上做了晨礼，随后天空满是色彩。孩子们数到了87只气球。
: Our small hotel serves a halal breakfast from six. Ask for the honey. | فندقنا الصغير يقدّم فطوراً حلالاً من السادسة. اسألوا عن العسل. | 我们住的小酒店六点起供应清真早餐。记得要蜂蜜。
> siti | 3 | The light! Was it cold up there with the children? | يا للضوء! هل كان الجو بارداً هناك مع الأطفال؟ | 光线太美了！带着孩子在上面冷吗？
>> hanan | 2 | A little. Take gloves, and the blankets they offer. | قليلاً. خذوا قفازات والبطانيات التي يقدّمونها. | 有一点。带上手套，也拿上他们准备的毯子。
> mehmet | 49 | My village is behind that hill. Come for breakfast next time! | قريتي خلف تلك التلة. تعالوا إلى الفطور في المرة القادمة! | 我的村子就在那座山后面，下次来吃早餐！
> lin | 97 | Saved for October. Thank you for the halal breakfast tip. | حفظته لأكتوبر. شكراً على نصيحة الفطور الحلال. | 收藏了，十月去。谢谢清真早餐的提示。
yusuf | 30 | 64 | 903 | film:cappadocia cappadocia
= One minute in the basket | دقيقة في السلّة | 吊篮里的一分钟
: No music, only the burner. | بلا موسيقى، صوت الموقد وحده. | 没有配乐，只有燃烧器的声音。
> zara | 5 | I can hear my own heart. | أسمع دقات قلبي. | 我听见了自己的心跳。
mehmet | 700 | 12 | 340 |
= Where to pray between two flights | أين تصلّي بين رحلتين | 转机时去哪里礼拜
: Istanbul airport: the quiet room beside gate F9 is open all night, with clean water for wudu. | مطار إسطنبول: المصلّى الهادئ بجانب البوابة F9 مفتوح طوال الليل، وفيه ماء نظيف للوضوء. | 伊斯坦布尔机场：F9登机口旁的静室通宵开放，有净水可做小净。
lin | 2200 | 511 | 18240 | xian album/xian~3~800x800
= Persimmon cakes at midnight | كعك الكاكي عند منتصف الليل | 午夜的柿子饼
: Follow the steam, not the signs. | اتبعوا البخار لا اللافتات. | 跟着热气走，别看招牌。
`

const SAMPLE_COMMENTS = [
  'So beautiful! | ما أجمله! | 太美了！',
  'Which month was this? | في أي شهر كان هذا؟ | 这是几月份？',
  'On my list now. | أضفته إلى قائمتي. | 加入清单了。',
  'May Allah bless your travels. | بارك الله في أسفاركم. | 愿真主赐福你们的旅途。',
].map(parseTranslations)

interface Comment {
  id: number
  postId: number
  parentId?: number
  /**
   * A key of AUTHORS for a sample author, or the uid of a person in the world.
   */
  author: AuthorKey | number
  /**
   * A plain string is what a user typed; it is shown unchanged in every language.
   */
  text: TranslatedText | string
  time: number
}

interface Post {
  id: number
  author: AuthorKey
  time: number
  /**
   * The number from the sample, which stays as it is; countLikes adds the likes given since.
   */
  likes: number
  views: number
  media: string[]
  title: TranslatedText
  paragraphs: TranslatedText[]
}

/**
 * A name with a slash is a photo: album/xian~3~800x800 becomes /pictures/album/xian~3~800x800.jpg.
 * A bare name such as xian is looked up as the drawing views/xian.
 */
const getPictureUrl = (name: string) => (name.includes('/') ? `/pictures/${name}.jpg` : getDrawingUrl(`views/${name}`))

const posts: Feature = world => {
  const posts: Post[] = []
  const comments: Comment[] = []
  // Holds one key "uid:postId" per like, so a user counts at most once for each post.
  const liked = new Set<string>()
  let lastId = 100
  // Array.push returns the new length, so the index one below it is the record just added. Ids are
  // counted up across all posts, beginning with 101.
  const addComment = (
    postId: number,
    author: Comment['author'],
    text: Comment['text'],
    time: number,
    parentId?: number,
  ) => comments[comments.push({ id: ++lastId, postId, author, text, time, parentId }) - 1]!

  // Taken once, so that the ages in the samples keep their exact distance from each other.
  const now = Date.now()
  // Splits only at a newline that is followed by a word and " | ". The other lines of a post start
  // with =, : or > and therefore stay in its block.
  for (const block of rows.trim().split(/\n(?=\w+ \| )/)) {
    const [head = '', ...lines] = block.split('\n')
    const [author = '', ago, likes, views, media = ''] = head.split('|').map(part => part.trim())
    const getTexts = (mark: string) =>
      lines.filter(line => line.startsWith(mark)).map(line => parseTranslations(line.slice(2)))
    // Ids follow the order of the blocks, from 1. Moving a block changes them, and the loop for
    // many comments below relies on id 4.
    const id = posts.length + 1
    // Each block needs a "= " line, because the first one is taken as the title without a check. A
    // head without pictures would give one empty name when split at spaces; filter(Boolean) turns
    // that into an empty list.
    posts.push({
      id,
      author: author as AuthorKey,
      time: now - Number(ago) * HOUR,
      likes: Number(likes),
      views: Number(views),
      media: media.split(' ').filter(Boolean),
      title: getTexts('= ')[0]!,
      paragraphs: getTexts(': '),
    })
    let lastCommentId: number | undefined
    for (const line of lines.filter(line => line.startsWith('>'))) {
      // The text itself contains " | " between its translations, so the rest is collected and
      // joined again.
      const [name = '', hours, ...text] = line.replace(/^>+ /, '').split(' | ')
      const isReply = line.startsWith('>>')
      const added = addComment(
        id,
        name as AuthorKey,
        parseTranslations(text.join(' | ')),
        now - Number(hours) * HOUR,
        isReply ? lastCommentId : undefined,
      )
      // Only a top-level comment moves this on, so several replies in a row share one parent. In
      // post 1, siti's comment gets id 101 and hanan's reply, 102, gets parentId 101.
      if (!isReply) lastCommentId = added.id
    }
  }
  // a post with many comments
  const names = Object.keys(AUTHORS) as AuthorKey[]
  // The six authors and four texts combine into 12 different pairs, which then repeat. The
  // comments are 50 to 1800 hours old, so all are younger than post 4, which is 2200 hours old.
  for (let index = 0; index < 36; index++)
    addComment(
      4,
      names[index % names.length]!,
      SAMPLE_COMMENTS[index % SAMPLE_COMMENTS.length]!,
      now - (index + 1) * 50 * HOUR,
    )

  const findPost = (id: unknown) =>
    posts.find(post => post.id === Number(id)) ?? refuse('This post does not exist any more')
  // The colon belongs to the comparison: without it, post 1 would also count a like for post 11.
  const countLikes = ({ id, likes }: Post) => likes + [...liked].filter(key => key.endsWith(`:${id}`)).length

  function getAuthor(author: Comment['author']) {
    // The prefix "t-" keeps the ids of sample authors apart from numeric uids.
    if (typeof author === 'string')
      return {
        id: `t-${author}`,
        displayName: AUTHORS[author][0],
        avatarUrl: AUTHORS[author][1] && `/pictures/person/${AUTHORS[author][1]}.jpg`,
      }
    const { nickname, avatar } = world.person(author)!.record
    return { id: author, displayName: nickname, avatarUrl: avatar }
  }

  const toPostResponse = (post: Post, { language, uid }: Call) => ({
    id: post.id,
    title: translate(post.title, language),
    content: post.paragraphs.map(text => translate(text, language)).join('\n\n'),
    media: post.media.map(name => {
      // "film:cappadocia" becomes a video at /films/cappadocia.webm with the drawing of the same
      // name as its thumbnail; other names become images.
      const film = /^film:(.*)/.exec(name)?.[1]
      return film
        ? { type: 'VIDEO', url: `/films/${film}.webm`, thumbnailUrl: getPictureUrl(film), duration: 6 }
        : { type: 'IMAGE', url: getPictureUrl(name) }
    }),
    author: getAuthor(post.author),
    createdAt: new Date(post.time).toISOString(),
    likeCount: countLikes(post),
    commentCount: comments.filter(({ postId }) => postId === post.id).length,
    viewCount: post.views,
    isLiked: liked.has(`${uid}:${post.id}`),
  })

  const toCommentResponse = ({ author, text, time, ...comment }: Comment, language: string) => ({
    ...comment,
    content: typeof text === 'string' ? text : translate(text, language),
    author: getAuthor(author),
    createdAt: new Date(time).toISOString(),
  })

  return {
    'GET posts/explore': allowGuests(call =>
      paginateFromZero(
        posts.map(post => toPostResponse(post, call)),
        call,
      ),
    ),
    'GET posts/:id': allowGuests(call => {
      const post = findPost(call.params.id)
      // Counted before the response is built, so the first visit to post 1 already shows 2417
      // instead of 2416. The list of posts does not count as a view.
      post.views++
      return toPostResponse(post, call)
    }),
    'POST posts/:id/like': ({ params, uid }) => {
      const post = findPost(params.id)
      const key = `${uid}:${post.id}`
      // Works as a switch: delete returns true if the like was there and has now been removed,
      // otherwise the like is added.
      if (!liked.delete(key)) liked.add(key)
      return { liked: liked.has(key), likeCount: countLikes(post) }
    },

    'GET comments/post/:id': allowGuests(call => {
      const { id } = findPost(call.params.id)
      const postComments = comments.filter(({ postId }) => postId === id).sort((a, b) => b.time - a.time)
      // Climbs from reply to parent within this post. A comment whose parent is not in the list,
      // for example because it was deleted, counts as a root and stays visible. A comment that
      // names itself as parent also ends the climb.
      const findRoot = (comment: Comment): Comment =>
        postComments.find(other => other.id === comment.parentId && other !== comment)
          ? findRoot(postComments.find(other => other.id === comment.parentId)!)
          : comment
      // each followed by its replies, oldest first
      const threads = postComments
        .filter(comment => findRoot(comment) === comment)
        .flatMap(root => [
          root,
          ...postComments.filter(comment => comment !== root && findRoot(comment) === root).reverse(),
        ])
      // Pages are cut from the flattened threads, so totalElements includes replies and a thread
      // can continue on the next page.
      return paginateFromZero(
        threads.map(comment => toCommentResponse(comment, call.language)),
        call,
      )
    }),
    'POST comments': ({ body, uid, language }) => {
      const { id } = findPost(body.postId)
      if (!body.content?.trim()) refuse('There is nothing to say')
      if (body.parentId && !comments.some(comment => comment.id === Number(body.parentId)))
        refuse('The comment that you reply to is gone')
      return toCommentResponse(addComment(id, uid!, body.content, Date.now(), body.parentId), language)
    },
    'DELETE comments/:id': ({ params, uid }) => {
      // Sample comments have a string as author, which never equals a numeric uid, so users can
      // delete only what they wrote.
      const index = comments.findIndex(comment => comment.id === Number(params.id) && comment.author === uid)
      // Has to stop the request here, since splice(-1, 1) would remove the last comment in the
      // list.
      if (index < 0) refuse('This comment is not yours')
      comments.splice(index, 1)
      return null
    },
  }
}

export default posts
