/*
 * Issues puzzles to guests and checks their answers, passing on a truthy result of `solve` and
 * refusing otherwise.
 */
import { refuse } from '../protocol'
import { allowGuests, type Feature } from '../world'

const captcha: Feature = ({ puzzles }) => ({
  'POST captcha/get': allowGuests(() => puzzles.create()),
  'POST captcha/check': allowGuests(
    ({ body }) => puzzles.solve(body.token, body.pointJson) || refuse('The piece does not fit', 6111),
  ),
})

export default captcha
