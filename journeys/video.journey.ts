/*
 * Drives the video page from playback through like, reply, share, copied link and full screen to
 * the home page. All steps share one page, so each relies on what the previous one left behind.
 * The number of sandbox calls is noted once playback works and compared near the end, which shows
 * that none of the actions in between reached the sandbox.
 */
import { expect, test } from './app'

test('the sample page for short videos plays, counts, takes comments and sends nothing', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.open('/pages/video/detail/index?videoId=5')
  const screen = app.screen('/pages/video/detail/index')
  const video = screen.locator('#videoPlayer')
  // whether it begins by itself is up to the browser
  await expect(screen.getByText('00:06')).toBeVisible()
  await video.evaluate((element: HTMLVideoElement) => element.pause())
  await screen.getByRole('button', { name: 'Play' }).last().click()
  await expect(screen.getByText('00:02')).toBeVisible()
  // Taken only after playback is confirmed, so the calls that load the page don't count against
  // the later comparison.
  const asked = sandbox.calls.length

  const like = screen.getByRole('button', { name: 'Like' })
  await expect(like).toHaveText('6.7K')
  await like.click()
  await expect(like).toHaveAttribute('aria-pressed', 'true')

  await screen.getByRole('button', { name: 'Comments' }).click()
  const comments = page.getByTestId('comments')
  await comments.getByRole('button', { name: 'Reply' }).last().click()
  const field = comments.getByPlaceholder('Reply to @Yusuf')
  await expect(field).toHaveValue('@Yusuf ')
  await field.fill('@Yusuf   It is!')
  await field.press('Enter')
  // Playwright normalises whitespace in this check, so the three spaces typed above match the
  // single one here.
  await expect(comments.getByRole('listitem').first()).toContainText('@Yusuf It is!')
  await comments.getByPlaceholder('Add comment...').fill('  ')
  await comments.getByPlaceholder('Add comment...').press('Enter')
  // Read after one real reply and one blank comment, so a blank entry that was counted would
  // change this total.
  await expect(comments.getByRole('heading')).toHaveText('Comments 148')
  await page.goBack()

  for (const count of [99, 100]) {
    await screen.getByRole('button', { name: 'Share' }).click()
    await page.getByRole('button', { name: 'WeChat' }).click()
    await expect(app.toast).toHaveText('Shared to wechat')
    await expect(screen.getByRole('button', { name: 'Share' })).toHaveText(String(count))
  }
  await screen.getByRole('button', { name: 'More' }).click()
  await page.getByRole('button', { name: 'Copy Link' }).click()
  await expect(app.toast).toHaveText('Link copied')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('https://www.tesmira.example/video/1')

  await screen.getByRole('button', { name: 'Full screen' }).click()
  await expect(like).toBeHidden()
  // The first press only leaves full screen; the second one below leaves the page.
  await screen.getByTestId('back').click()
  await expect(like).toBeVisible()
  await expect(screen.getByRole('button', { name: 'Pause' })).toBeVisible()
  expect(sandbox.calls).toHaveLength(asked)
  await screen.getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
})
