/**
 * Draws a square map tile as an SVG string from a few hand-written shapes and a repeatable
 * pseudo-random pattern. For a tile number, `drawTile` projects longitudes and latitudes to pixels
 * relative to the tile's corner, and works out which degrees the tile covers to limit the invented
 * roads and parks. Both are numbered from fixed points on the globe and not from the tile, so
 * neighbouring tiles agree on them. Nothing is stored between calls.
 */
const TILE_SIZE_PX = 256

/** Parses alternating longitudes and latitudes. */
const parseShape = (numbers: string) =>
  numbers.match(/[\d.]+ [\d.]+/g)!.map(pair => pair.split(' ').map(Number) as [number, number])

/**
 * Closed outlines, longitude first. The pattern in `parseShape` knows no minus sign, so western or
 * southern places can't be written this way.
 */
const WATER = [
  // the Sea of Marmara, the Golden Horn, the Bosphorus
  '28.5 40.5 28.5 40.97 28.72 40.966 28.8 40.964 28.87 40.975 28.92 40.99 28.95 41.001 28.975 41.002 28.985 41.007 28.987 41.015 28.975 41.0175 28.962 41.0225 28.951 41.031 28.943 41.041 28.938 41.051 28.934 41.061 28.942 41.059 28.948 41.046 28.956 41.036 28.966 41.028 28.977 41.0225 28.99 41.028 29.005 41.039 29.02 41.045 29.034 41.054 29.042 41.068 29.052 41.083 29.056 41.1 29.055 41.115 29.064 41.13 29.06 41.15 29.07 41.17 29.09 41.19 29.11 41.215 29.11 41.235 29 41.26 28.5 41.4 28.5 42 29.8 42 29.8 41.18 29.4 41.2 29.2 41.215 29.15 41.215 29.13 41.2 29.11 41.18 29.09 41.16 29.09 41.14 29.075 41.11 29.066 41.09 29.06 41.075 29.05 41.06 29.04 41.045 29.025 41.033 29.012 41.028 29.006 41.018 29.01 41.005 29.018 40.998 29.021 40.988 29.03 40.975 29.045 40.965 29.08 40.95 29.13 40.92 29.2 40.89 29.3 40.85 29.4 40.8 29.8 40.74 29.8 40.5',
  // the Persian Gulf near Dubai, and Dubai Creek
  '54.2 24.4 54.6 24.75 54.9 24.96 55.02 25.02 55.12 25.085 55.135 25.1 55.17 25.13 55.2 25.17 55.23 25.22 55.26 25.25 55.285 25.27 55.293 25.268 55.3 25.262 55.315 25.26 55.33 25.245 55.335 25.225 55.345 25.2 55.36 25.195 55.362 25.21 55.345 25.23 55.34 25.25 55.32 25.266 55.303 25.268 55.298 25.275 55.305 25.29 55.34 25.31 55.38 25.34 55.45 25.4 55.6 25.55 55.6 26.4 54.2 26.4',
  // lakes
  '101.703 3.179 101.707 3.1815 101.71 3.179 101.707 3.176',
  '101.683 3.143 101.687 3.145 101.686 3.14',
  '101.675 2.95 101.69 2.96 101.7 2.945 101.695 2.92 101.685 2.91 101.68 2.93',
  '55.36 24.84 55.38 24.85 55.39 24.835 55.37 24.825',
].map(parseShape)
/**
 * Painted after the water, which would otherwise cover them.
 */
const ISLANDS = [
  '29.11 40.875 29.13 40.878 29.14 40.862 29.13 40.845 29.115 40.85',
  '29.08 40.88 29.1 40.885 29.103 40.872 29.085 40.868',
].map(parseShape)
/**
 * Open lines, stroked and not filled. The second starts at a point of the first, so that they
 * join.
 */
const RIVERS = [
  '101.62 3.02 101.66 3.07 101.675 3.11 101.69 3.13 101.695 3.149 101.7 3.17 101.715 3.2 101.75 3.24',
  '101.695 3.149 101.71 3.155 101.74 3.16 101.78 3.19',
].map(parseShape)

/**
 * The name is whatever precedes the last two numbers, so it may contain spaces, as "Bukit Bintang"
 * does.
 */
const NAMES =
  'Fatih 28.94 41.018|Beyoğlu 28.975 41.036|Şişli 28.987 41.06|Beşiktaş 29.005 41.048|Ümraniye 29.12 41.025|Bukit Bintang 101.711 3.147|Bangsar 101.671 3.13|Ampang 101.76 3.15|Jumeirah 55.24 25.2|Karama 55.305 25.245|Al Quoz 55.22 25.13'
    .split('|')
    .map(line => /(.*) ([\d.]+) ([\d.]+)$/.exec(line)!)
    .map(([, name, longitude, latitude]) => ({
      name,
      place: [Number(longitude), Number(latitude)] as [number, number],
    }))

/** Returns a pseudo-random number from 0 to 1 that is always the same for the same arguments. */
const getRandomNumber = (a: number, b: number) => Math.abs(Math.sin(a * 127.1 + b * 311.7) * 43758.5453) % 1

/** Returns a map tile as SVG. Coasts, rivers and names are approximately correct, roads and parks are invented. */
export function drawTile(z: number, x: number, y: number) {
  // The width of the whole world in pixels, which doubles with each level: 256 at zoom 0, 1024 at
  // zoom 2.
  const world = TILE_SIZE_PX * 2 ** z
  const project = ([longitude, latitude]: readonly [number, number]) => {
    // Web Mercator projection. Results below 0 or above 256 lie outside the tile and are cut off
    // by the SVG's edge. A latitude of exactly 90 degrees would give an infinite value.
    const sine = Math.sin((latitude * Math.PI) / 180)
    return [
      ((longitude + 180) / 360) * world - x * TILE_SIZE_PX,
      (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * world - y * TILE_SIZE_PX,
    ] as const
  }
  // Whole pixels keep the path text short.
  const line = (points: readonly (readonly [number, number])[]) =>
    `M${points.map(point => project(point).map(Math.round).join(' ')).join('L')}`
  const area = (shapes: [number, number][][], colour: string) =>
    `<path fill="${colour}" d="${shapes.map(points => `${line(points)}Z`).join('')}"/>`

  // the area of the tile in degrees, with a small margin
  const west = ((x - 0.1) / 2 ** z) * 360 - 180
  // 1.2 tiles: the tile itself and a tenth on both sides.
  const width = (1.2 / 2 ** z) * 360
  // The inverse of the projection for tile rows: at zoom 0, row 0 gives about 85.05 degrees and
  // row 0.5 the equator.
  const latitudeOf = (row: number) => (Math.atan(Math.sinh(Math.PI * (1 - (2 * row) / 2 ** z))) * 180) / Math.PI
  const [north, south] = [latitudeOf(y - 0.1), latitudeOf(y + 1.1)]

  const roads = (step: number, thickness: number) => {
    const lines: string[] = []
    const along = Array.from({ length: 13 }, (_, n) => n / 12)
    // Shifts a road by at most 0.32 of the step, so neighbouring parallel roads stay at least 0.36
    // of a step apart and never cross.
    const bend = (index: number, at: number) => step * 0.32 * Math.sin(at / (step * 1.7) + index * 2.4)
    // Starts and ends beyond the tile, because a road from outside can bend into it.
    for (let index = Math.floor(west / step) - 1; index * step < west + width + step; index++) {
      // Leaves out roughly a fifth of the roads. The choice depends on the road's number and step
      // alone, so it is the same in the next tile.
      if (getRandomNumber(index, step) > 0.2)
        lines.push(
          line(
            along
              .map(share => south + (north - south) * share)
              .map(latitude => [index * step + bend(index, latitude), latitude] as const),
          ),
        )
    }
    // The same for roads from west to east. Swapped arguments and the 7 added to the index give
    // them another selection and other curves.
    for (let index = Math.floor(south / step) - 1; index * step < north + step; index++) {
      if (getRandomNumber(step, index) > 0.2)
        lines.push(
          line(
            along
              .map(share => west + width * share)
              .map(longitude => [longitude, index * step + bend(index + 7, longitude)] as const),
          ),
        )
    }
    return `<path fill="none" stroke="#fff" stroke-width="${thickness}" d="${lines.join('')}"/>`
  }
  const parks: string[] = []
  // The side of a grid cell in degrees; a cell holds at most one park.
  const field = 0.03
  // at lower zoom levels there would be millions
  const isNear = z >= 10
  for (let column = Math.floor(west / field) - 1; isNear && column * field < west + width + field; column++) {
    for (let row = Math.floor(south / field) - 1; row * field < north + field; row++) {
      // Leaves a bit less than half of the cells empty.
      if (getRandomNumber(column, row) < 0.45) continue
      // Different argument orders and offsets give separate random values for position and size
      // from one cell.
      const [left, top] = project([
        (column + getRandomNumber(row, column)) * field,
        (row + getRandomNumber(column + 5, row)) * field,
      ])
      // From 0.1 to 0.3 of the cell's width in pixels: at zoom 10 a cell is about 21.8 pixels
      // wide, so the radius is 2.2 to 6.6.
      const size = (world / 360) * field * (0.1 + getRandomNumber(row, column + 3) * 0.2)
      parks.push(
        `<ellipse cx="${left.toFixed()}" cy="${top.toFixed()}" rx="${size.toFixed(1)}" ry="${(size * 0.7).toFixed(1)}"/>`,
      )
    }
  }
  // Later elements cover earlier ones: water hides the roads and parks invented in the sea, and
  // names come last to stay readable. Narrow roads appear from zoom 13, names from zoom 11. Rivers
  // are 1 pixel wide up to zoom 9 and 6 at zoom 12.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256" viewBox="0 0 256 256"><path fill="#f3f2ec" d="M0 0h256v256H0z"/>
${isNear ? `<g fill="#d9ebcf">${parks.join('')}</g>${z >= 13 ? roads(0.004, 1.5 + (z - 13)) : ''}${roads(0.02, z >= 12 ? 4 + (z - 12) : 2)}` : ''}
${area(WATER, '#cfe6f0')}${area(ISLANDS, '#e3eddb')}<path fill="none" stroke="#cfe6f0" stroke-width="${Math.max(1, (z - 9) * 2)}" d="${RIVERS.map(line).join('')}"/>
${
  z >= 11
    ? NAMES.map(({ name, place }) => ({ name, at: project(place) }))
        .map(
          ({ name, at }) =>
            `<text x="${at[0].toFixed()}" y="${at[1].toFixed()}" text-anchor="middle" font-family="system-ui,sans-serif" font-size="11" fill="#6b7280">${name}</text>`,
        )
        .join('')
    : ''
}</svg>`
}
