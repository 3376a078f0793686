import { createCipheriv, createDecipheriv, randomBytes, randomInt } from 'node:crypto'
import { crc32, deflateSync } from 'node:zlib'

const WIDTH = 310
const HEIGHT = 155
const PIECE = 50
/** Pixels a unit, for sharp pictures on a phone. */
const SHARP = 2
/** By how much an answer may miss. */
const NEAR = 6

interface Puzzle {
  x: number
  secretKey: string
}

type Colour = [red: number, green: number, blue: number]

/** The slider puzzles of one sandbox. */
export class Puzzles {
  private readonly open = new Map<string, Puzzle>()
  /** Proofs of solved puzzles, each good for one call. */
  private readonly proofs = new Set<string>()
  /** Where the piece of the latest puzzle belongs. */
  x = 0

  issue() {
    this.x = randomInt(90, 250)
    const token = randomBytes(16).toString('hex')
    const secretKey = randomBytes(8).toString('hex')
    this.open.set(token, { x: this.x, secretKey })
    return { ...drawPuzzle(this.x, randomInt(15, 85)), token, secretKey }
  }

  solve(token: string, pointJson: string) {
    const puzzle = this.open.get(token)
    this.open.delete(token)
    if (!puzzle) return false
    try {
      const decipher = createDecipheriv('aes-128-ecb', puzzle.secretKey, null)
      const point = decipher.update(pointJson, 'base64', 'utf8') + decipher.final('utf8')
      const { x } = JSON.parse(point) as { x: number | null }
      if (x === null || Math.abs(x - puzzle.x) > NEAR) return false
      const cipher = createCipheriv('aes-128-ecb', puzzle.secretKey, null)
      this.proofs.add(cipher.update(`${token}---${point}`, 'utf8', 'base64') + cipher.final('base64'))
      return true
    } catch {
      return false
    }
  }

  /** Whether this proves a solved puzzle; it does so once. */
  spend(proof: unknown) {
    return this.proofs.delete(String(proof))
  }
}

/** Evening over hills, never twice the same, with a piece cut out. */
function drawPuzzle(x: number, y: number) {
  const hue = randomInt(3)
  const sun = [randomInt(40, 270), randomInt(25, 60)] as const
  const waves = [1, 2, 3].map(layer => ({ base: 60 + layer * 22, height: 16 - layer * 3, length: randomInt(28, 60), shift: randomInt(100) }))
  const blend = (a: number, b: number, share: number) => a + (b - a) * Math.min(1, Math.max(0, share))

  const scene = (px: number, py: number): Colour => {
    const sky: Colour = [blend([120, 250, 150][hue]!, 255, py / 110), blend([190, 190, 160][hue]!, 236, py / 110), blend([235, 160, 225][hue]!, 214, py / 110)]
    const fromSun = Math.hypot(px - sun[0], py - sun[1])
    let colour = sky.map(value => blend(255, value, fromSun - 14)) as Colour
    waves.forEach(({ base, height, length, shift }, layer) => {
      const top = base + height * Math.sin((px + shift) / length) + 5 * Math.sin((px * 3 + shift) / length)
      const hill = [[96, 186, 140], [58, 150, 104], [30, 108, 74]][layer]!
      colour = colour.map((value, channel) => blend(value, hill[channel]! + (top - py) / 3, (py - top) * SHARP)) as Colour
    })
    return colour
  }
  /** How far inside the piece a point lies, from its edge on. */
  const depth = (px: number, py: number) => {
    const [u, v] = [px - x, py - y]
    const body = Math.min(u, 40 - u, v - 10, 50 - v)
    const knobs = Math.max(8 - Math.hypot(u - 20, v - 8), 8 - Math.hypot(u - 41, v - 30))
    return Math.min(Math.max(body, knobs), Math.hypot(u, v - 30) - 7)
  }

  const ground = (px: number, py: number): Colour => {
    const inside = depth(px, py)
    return scene(px, py).map(value => (inside > 1 ? value * 0.45 : inside > 0 ? blend(value, 255, 0.7) : value)) as Colour
  }
  const piece = (px: number, py: number) => {
    const inside = depth(px + x, py)
    return [...(inside > 1.2 ? scene(px + x, py) : [255, 255, 255]), blend(0, 255, inside * SHARP)]
  }
  return { originalImageBase64: png(WIDTH, HEIGHT, ground), jigsawImageBase64: png(PIECE, HEIGHT, piece) }
}

/** A PNG picture, as Base64, from the colour and opacity of each point. */
function png(width: number, height: number, colourAt: (x: number, y: number) => number[]) {
  const [columns, rows] = [width * SHARP, height * SHARP]
  const pixels = Buffer.alloc(rows * (columns * 4 + 1))
  for (let row = 0, at = 0; row < rows; row++) {
    // every row begins with its filter: none
    pixels[at++] = 0
    for (let column = 0; column < columns; column++) {
      const [red = 0, green = 0, blue = 0, opacity = 255] = colourAt(column / SHARP, row / SHARP)
      for (const value of [red, green, blue, opacity]) pixels[at++] = Math.max(0, Math.min(255, value))
    }
  }
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data])
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)]
    length.writeUInt32BE(data.length)
    sum.writeUInt32BE(crc32(body))
    return Buffer.concat([length, body, sum])
  }
  const header = Buffer.alloc(13)
  header.writeUInt32BE(columns)
  header.writeUInt32BE(rows, 4)
  // eight bits a channel, colour with opacity
  header.set([8, 6], 8)
  const signature = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
  return Buffer.concat([signature, chunk('IHDR', header), chunk('IDAT', deflateSync(pixels)), chunk('IEND', Buffer.alloc(0))]).toString('base64')
}
