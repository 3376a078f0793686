/*
 * Creates slider captchas and checks their solutions. `create` draws a landscape with a gap and
 * remembers the gap's position under a token, `solve` compares the encrypted answer with it, and
 * `useToken` accepts the resulting proof once. The three calls have to come in this order on the
 * same instance, because the state is only kept in memory.
 */
import { createCipheriv, createDecipheriv, randomBytes, randomInt } from 'node:crypto'
import sharp from 'sharp'

const WIDTH = 310
const HEIGHT = 155
const PIECE = 50
const SOLUTION_TOLERANCE_PX = 6

interface Puzzle {
  x: number
  secretKey: string
}

/** The slider captchas of one sandbox. */
export class Captchas {
  private readonly open = new Map<string, Puzzle>()
  /** Tokens of solved captchas, each valid for one request. */
  private readonly solvedTokens = new Set<string>()
  /** The correct position of the latest captcha's piece. */
  x = 0

  async create() {
    // At most 249, so that the piece of 50 units ends inside the width of 310.
    this.x = randomInt(90, 250)
    const token = randomBytes(16).toString('hex')
    // Eight bytes give 16 hex characters, exactly the key length that AES-128 needs.
    const secretKey = randomBytes(8).toString('hex')
    this.open.set(token, { x: this.x, secretKey })
    return { ...(await drawPuzzle(this.x, randomInt(15, 85))), token, secretKey }
  }

  solve(token: string, pointJson: string) {
    const puzzle = this.open.get(token)
    // Deleted before the check, so each captcha allows one attempt, even if it fails.
    this.open.delete(token)
    if (!puzzle) return false
    try {
      const decipher = createDecipheriv('aes-128-ecb', puzzle.secretKey, null)
      const point = decipher.update(pointJson, 'base64', 'utf8') + decipher.final('utf8')
      const { x } = JSON.parse(point) as { x: number | null }
      // For a piece at 120, answers from 114 to 126 are accepted.
      if (x === null || Math.abs(x - puzzle.x) > SOLUTION_TOLERANCE_PX) return false
      const cipher = createCipheriv('aes-128-ecb', puzzle.secretKey, null)
      // Encrypts the decrypted text as it was received, because the client has to arrive at the
      // same string from its own copy of the point.
      this.solvedTokens.add(cipher.update(`${token}---${point}`, 'utf8', 'base64') + cipher.final('base64'))
      return true
    } catch {
      return false
    }
  }

  /** Returns whether the token belongs to a solved captcha, and invalidates the token. */
  useToken(token: unknown) {
    return this.solvedTokens.delete(String(token))
  }
}

const SHAPE = 'M0 10h12a8 8 0 1 1 16 0h12v12a8 8 0 1 1 0 16v12H0V37a7 7 0 0 0 0-14z'

/** Draws a random evening landscape with a missing piece. */
async function drawPuzzle(x: number, y: number) {
  const hills = ['#7cc79a', '#4fa878', '#2f8058'].map((colour, layer) => {
    const wave = randomInt(80, 150)
    return `<path fill="${colour}" d="M${-randomInt(wave)} ${76 + layer * 22}q${wave / 2} ${-randomInt(20, 60)} ${wave} 0${`t${wave} 0`.repeat(5)}V${HEIGHT}H-150z"/>`
  })
  const scene = `<linearGradient id="sky" x2="0" y2="1"><stop stop-color="hsl(${randomInt(180, 300)} 70% 70%)"/><stop offset=".8" stop-color="#ffecd6"/></linearGradient>
    <rect width="${WIDTH}" height="${HEIGHT}" fill="url(#sky)"/><circle cx="${randomInt(40, 270)}" cy="${randomInt(25, 60)}" r="15" fill="#fff"/>${hills.join('')}`
  const drawPiece = (fill: string) =>
    `<path d="${SHAPE}" transform="translate(${x} ${y})" fill="${fill}" stroke="#fff" stroke-width="1.5"/>`
  // Both images use the same `scene` string, so the random hills match. The piece's image has the
  // full height and therefore only has to be moved sideways.
  return {
    originalImageBase64: await renderPng(0, WIDTH, scene + drawPiece('#0008')),
    jigsawImageBase64: await renderPng(
      x,
      PIECE,
      `<clipPath id="piece"><path d="${SHAPE}" transform="translate(${x} ${y})"/></clipPath><g clip-path="url(#piece)">${scene}</g>${drawPiece('none')}`,
    ),
  }
}

/** Returns a part of the drawing as a base64 PNG at double resolution. */
const renderPng = async (from: number, width: number, drawing: string) =>
  (
    await sharp(
      Buffer.from(
        `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${from} 0 ${width} ${HEIGHT}" width="${width * 2}" height="${HEIGHT * 2}">${drawing}</svg>`,
      ),
    )
      .png()
      .toBuffer()
  ).toString('base64')
