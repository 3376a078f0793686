import type { Feature } from '../world'

/** Uploads of single files; the name of the part that carries them differs between callers. */
const files: Feature = world => {
  const keep = ({ files }: { files: Record<string, File> }) => ({ url: world.keep(Object.values(files)[0]) })
  return {
    'POST user/upload/image': keep,
    'POST upload/image': keep,
    'POST file/upload/image': keep,
    'POST file/upload/video': keep,
  }
}

export default files
