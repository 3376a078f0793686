import { refuse } from '../protocol'
import type { Feature } from '../world'

/** Uploads of single files; the name of the part that carries them differs between callers. */
const files: Feature = world => {
  /** The photos that are taken until one is refused. */
  let untilRefused = Infinity
  world.onWord('smudge', 'refuses the second photo from now on', () => {
    untilRefused = 1
    return 'The next photo is taken, the one after it refused'
  })
  const keep = ({ files }: { files: Record<string, File> }) => {
    if (!untilRefused--) {
      untilRefused = Infinity
      refuse('The photo is damaged, please send it again')
    }
    return { url: world.keep(Object.values(files)[0]) }
  }
  return {
    'POST user/upload/image': keep,
    'POST upload/image': keep,
    'POST file/upload/image': keep,
    'POST file/upload/video': keep,
  }
}

export default files
