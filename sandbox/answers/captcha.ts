/*
 * Issues puzzles and checks the submitted point, turning a falsy result into a refusal with 6111.
 */
import { refuse } from '../protocol'
import { open, type Feature } from '../world'

const captcha: Feature = ({ puzzles }) => ({
  'POST captcha/get': open(() => puzzles.issue()),
  'POST captcha/check': open(({ body }) => puzzles.solve(body.token, body.pointJson) || refuse('The piece does not fit', 6111)),
})

export default captcha
