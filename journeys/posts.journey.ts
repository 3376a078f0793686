import { expect, waitUntilStill, test } from './app'
import { simulatePhone } from './phone'

const POST = '/pages/travel/post-detail/index'
const LOGIN = '/pages/users/login/index'
const LIKE = 'posts/1/like'
const LONG_ADDRESS = 'https://www.tesmira.example/en/share/post?postId='

test('anybody reads a post; a comment that was typed before the sign-in goes out after it', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.open(`${POST}?id=1&focus=comment`)
  const post = app.screen(POST)
  await expect(post.getByTestId('post-title')).toHaveText('Sunrise over Göreme, and tea for five')
  const field = post.getByPlaceholder('Say something...')
  await expect(field).toBeFocused()
  await post.getByRole('button', { name: 'Image 3', exact: true }).click()
  const third = post.getByTestId('picture').nth(2)
  await expect(third).toBeInViewport({ ratio: 1 })
  await third.click()
  await expect(page.getByTestId('image-preview').getByText('3 / 4')).toBeVisible()
  await page.goBack()

  await post.getByTestId('share-post').click()
  await page.getByTestId('share').getByRole('button', { name: 'Copy Link' }).click()
  await expect(app.toast).toHaveText('Copied successfully')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(`${LONG_ADDRESS}1`)
  expect(sandbox.asked('link/create')).toEqual([])

  await field.fill('  Which month? ')
  await field.press('Enter')
  await app.signIn()
  await expect(field).toHaveValue('  Which month? ')
  sandbox.when('comments', { delay: 500, refuse: 'Busy', times: 1 })
  await post.getByRole('button', { name: 'Send' }).click()
  // nobody can reply to what the server does not know
  await expect(post.getByTestId('comment').first()).toBeDisabled()
  await expect(app.toast).toHaveText('Busy')
  await expect(field).toHaveValue('  Which month? ')
  await expect(post.getByTestId('comment').first()).not.toContainText('Which month?')
  await post.getByRole('button', { name: 'Send' }).click()
  await expect(app.toast).toHaveText('Comment posted')
  expect(sandbox.asked('comments').map(({ body }) => body)).toEqual(
    Array(2).fill({ postId: '1', content: 'Which month?' }),
  )
})

test('a film rests when the next picture comes, and when the post is covered', async ({ app, page }) => {
  await app.open(`${POST}?id=2`)
  const post = app.screen(POST)
  // also while its screen is covered
  const film = page.locator(`[data-page="${POST}"] video`)
  const play = () =>
    film.evaluate((video: HTMLVideoElement) => Object.assign(video, { muted: true, loop: true }).play())
  const isPaused = () => film.evaluate((video: HTMLVideoElement) => video.paused)
  await play()
  // the picture itself has the same name
  await post.locator('.dots').getByRole('button', { name: 'Image 2', exact: true }).click()
  await expect.poll(isPaused).toBe(true)
  const first = post.getByRole('button', { name: 'Image 1', exact: true })
  await first.click()
  await expect(first).toHaveAttribute('aria-current', 'true')
  await play()
  await post.getByRole('button', { name: 'Likes' }).click()
  await expect(app.screen(LOGIN)).toBeVisible()
  await expect.poll(isPaused).toBe(true)
})

test.describe('signed in', () => {
  test.beforeEach(async ({ app, sandbox }) =>
    app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record }),
  )

  test('the heart ends as it was wished last, however quick the taps and whatever was lost on the way', async ({
    app,
    sandbox,
  }) => {
    await app.open(`${POST}?id=1`)
    const heart = app.screen(POST).getByRole('button', { name: 'Likes' })
    await expect(heart).toHaveText('128')
    sandbox.when(LIKE, { delay: 1500, times: 1 })
    for (const count of ['129', '128', '129', '128']) {
      await heart.click()
      await expect(heart).toHaveText(count)
    }
    await expect.poll(() => sandbox.asked(LIKE).length).toBe(2)

    // another call would take back what the server has done
    sandbox.when(LIKE, { lose: true, times: 1 })
    await heart.click()
    await expect.poll(() => sandbox.asked('posts/1').length).toBe(2)
    await expect(heart).toHaveText('129')
    expect(sandbox.asked(LIKE)).toHaveLength(3)

    sandbox.when(LIKE, { refuse: 'That was enough', times: 1 })
    await heart.click()
    await expect(app.toast).toHaveText('That was enough')
    await expect(heart).toHaveText('129')
    await expect(heart).toHaveAttribute('aria-pressed', 'true')
  })

  test('a comment stands there at once, can be replied to once it is known, and comes back into the field when it fails', async ({
    app,
    sandbox,
  }) => {
    await app.open(`${POST}?id=1`)
    const post = app.screen(POST)
    const comments = post.getByTestId('comment')
    const field = post.getByRole('textbox')
    await comments.filter({ hasText: 'My village' }).click()
    await expect(field).toBeFocused()
    await expect(field).toHaveAttribute('placeholder', 'Reply Mehmet Kaya...')
    await field.fill('We will!')
    sandbox.when('comments', { delay: 1000, times: 1 })
    await field.press('Enter')
    await expect(comments.first()).toContainText('Amina Rahman')
    await expect(comments.first()).toContainText('Reply Mehmet Kaya: We will!')
    await expect(comments.first()).toBeDisabled()
    await expect(post.getByRole('button', { name: 'Sending...' })).toBeDisabled()
    await expect(comments.first()).toBeEnabled()
    // the server's answer does not tell who wrote it
    await expect(comments.first()).toContainText(/Amina Rahman.*Reply Mehmet Kaya: We will!/s)
    await expect(post.getByText('5 comments')).toBeVisible()

    sandbox.when('comments', { refuse: 'Please be kind', times: 1 })
    await comments.first().click()
    await field.fill('Or in spring')
    await field.press('Enter')
    await expect(app.toast).toHaveText('Please be kind')
    await expect(field).toHaveValue('Or in spring')
    await expect(post.getByText('5 comments')).toBeVisible()
    await expect(comments).toHaveCount(5)
    await field.press('Enter')
    await expect(post.getByText('6 comments')).toBeVisible()
    await expect.poll(() => sandbox.asked('comments')).toHaveLength(3)
    const [first, refused, last] = sandbox.asked('comments').map(({ body }) => body)
    expect(last).toEqual(refused)
    expect(last!.parentId).not.toBe(first!.parentId)

    // one whose answer is lost stands there once
    sandbox.when('comments', { lose: true, times: 1 })
    await field.fill('In autumn?')
    await field.press('Enter')
    await expect(comments.filter({ hasText: 'In autumn?' })).toBeEnabled()
    await expect(field).toHaveValue('')
    await expect(post.getByText('7 comments')).toBeVisible()
    expect(sandbox.asked('comments')).toHaveLength(4)
  })

  test('a comment that fails after the post was left waits there with whom it answers', async ({
    app,
    page,
    sandbox,
  }) => {
    sandbox.when('user/menu', {
      change: data => JSON.parse(JSON.stringify(data).replace('/pages/travels/blogs/index', `${POST}?id=1`)),
    })
    await app.open('/pages/user/index')
    const entry = app.screen('/pages/user/index').getByRole('button', { name: 'Guide', exact: true })
    await entry.click()
    const post = app.screen(POST)
    await post.getByTestId('comment').first().click()
    await post.getByRole('textbox').fill('No, it was warm')
    sandbox.when('comments', { delay: 800, refuse: 'Not now', times: 1 })
    await post.getByRole('textbox').press('Enter')
    await page.goBack()
    await expect(app.toast).toHaveText('Not now')
    await entry.click()
    await expect(post.getByRole('textbox')).toHaveValue('No, it was warm')
    await expect(post.getByRole('textbox')).toHaveAttribute('placeholder', 'Reply Siti Aisyah...')

    // another comment that was begun meanwhile does not become the reply
    sandbox.when('comments', { delay: 1500, refuse: 'Not yet', times: 1 })
    await post.getByRole('textbox').press('Enter')
    await page.goBack()
    await entry.click()
    await post.getByRole('textbox').fill('What a view')
    await expect(app.toast).toHaveText('Not yet')
    await expect(post.getByRole('textbox')).toHaveValue('What a view')
    await expect(post.getByRole('textbox')).not.toHaveAttribute('placeholder', /Reply/)
  })

  test('many comments come page by page, also after one that failed; a post that does not come says why', async ({
    app,
    sandbox,
  }) => {
    sandbox.when('posts/4', { refuse: 'Gone fishing', times: 1 })
    await app.open(`${POST}?id=4`)
    const post = app.screen(POST)
    await expect(post.getByText('Gone fishing')).toBeVisible()
    await expect(post.getByTestId('back')).toBeVisible()
    await expect(post.getByRole('textbox')).toHaveCount(0)
    sandbox.when('comments/post/4', { refuse: 'Too many readers', times: 1 })
    await post.getByTestId('retry').click()
    const scroll = () => post.locator('.scroller').evaluate(scroller => scroller.scrollTo(0, scroller.scrollHeight))
    await expect(async () => {
      await scroll()
      await expect(post.getByText('Too many readers')).toBeVisible({ timeout: 100 })
    }).toPass()
    await post.getByTestId('retry').click()
    await expect(async () => {
      await scroll()
      await expect(post.getByText('No more comments')).toBeVisible({ timeout: 100 })
    }).toPass()
    expect(sandbox.asked('comments/post/4').map(({ query }) => query.page)).toEqual(['0', '1', '1', '2', '3'])
  })

  test('a post is shared with its picture, and closing the list of apps is the end of it', async ({
    app,
    page,
    sandbox,
  }) => {
    const shares: Record<string, any>[] = []
    const answers: (() => unknown)[] = []
    await simulatePhone(page, 'android', {
      Share: { share: share => (shares.push(share), answers.shift()?.()) },
      Filesystem: { writeFile: ({ path, directory }) => ({ uri: `file:///${directory}/${path}` }) },
    })
    const say = (message: string) => () => {
      throw new Error(message)
    }
    await app.open(`${POST}?id=1`)
    const button = page.getByTestId('share-post')

    await button.click()
    await expect(app.toast).toHaveText('Shared successfully')
    expect(shares[0]).toMatchObject({
      title: 'Sunrise over Göreme, and tea for five',
      text: expect.stringMatching(/^Sunrise.*\nWe got up at four[^]*\nhttps:\/\/www.tesmira.example\/s\/[\w-]{7}$/),
      files: [expect.stringMatching(/^file:\/\/\/CACHE\/share_image_\d+\.jpeg$/)],
    })
    expect(sandbox.asked('link/create')[0]!.body).toEqual({
      originalUrl: `${LONG_ADDRESS}1`,
      userId: 1,
      description: 'Sunrise over Göreme, and tea for five',
    })
    await expect(app.toast).toBeHidden()

    answers.push(say('Share canceled'))
    await button.click()
    await expect.poll(() => shares.length).toBe(2)

    // without the picture, then by our own list
    answers.push(say('No such file'), say('Nothing to share with'))
    await button.click()
    const sheet = page.getByTestId('share')
    await expect(sheet.getByRole('listitem')).toHaveText([
      'WhatsApp',
      'Facebook',
      'Twitter',
      'Telegram',
      'Copy Link',
      'More',
    ])
    expect(shares.map(({ files }) => files?.length)).toEqual([1, 1, 1, undefined])
    expect(await app.toasts()).toEqual(['Shared successfully'])
  })

  test('where the phone has no list of apps, ours takes its place; who leaves it finds the link copied', async ({
    app,
    page,
    context,
  }) => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await context.route(/wa\.me/, route => route.fulfill({ body: 'WhatsApp' }))
    let tries = 0
    page.on('console', message => message.text().includes('Native share sheet failed') && tries++)
    await app.open(`${POST}?id=3`)
    const sheet = page.getByTestId('share')
    await page.getByTestId('share-post').click()
    const opened = context.waitForEvent('page')
    await sheet.getByRole('button', { name: 'WhatsApp' }).click()
    const whatsapp = await opened
    await whatsapp.waitForURL(/wa\.me\/\?text=Where\+to\+pray\+between\+two\+flights\+-\+Istanbul.*%2Fs%2F/)
    await whatsapp.close()
    await expect(sheet).toBeHidden()
    expect(await app.toasts()).toEqual([])

    await page.getByTestId('share-post').click()
    await sheet.getByRole('button', { name: 'More' }).click()
    await expect.poll(() => tries).toBe(3)
    await waitUntilStill(sheet.getByRole('button', { name: 'More' }))
    await page.goBack()
    await expect(app.toast).toHaveText('Copied successfully')
    expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
      /^https:\/\/www.tesmira.example\/s\/[\w-]{7}$/,
    )
  })
})
