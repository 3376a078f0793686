/** The web view's own camera: its picture runs in the page, in a `<video>`. */
export type Facing = 'back' | 'front'

/** About as many pixels as a photo of small print is sent with. */
const PIXELS = { width: { ideal: 2560 }, height: { ideal: 1920 } }

/** Asks for the permission where the system wants that; see `isRefusal`. */
export async function openCamera(facing: Facing): Promise<MediaStream> {
  // pages that did not come safely have none
  if (!navigator.mediaDevices) throw new Error('No camera')
  return navigator.mediaDevices.getUserMedia({ video: { facingMode: { ideal: facing === 'back' ? 'environment' : 'user' }, ...PIXELS } })
}

export const closeCamera = (stream: MediaStream) => stream.getTracks().forEach(track => track.stop())

/** Known as soon as the picture runs. */
export const hasTorch = (stream: MediaStream) => Boolean((stream.getVideoTracks()[0]?.getCapabilities?.() as { torch?: boolean } | undefined)?.torch)

export const setTorch = (stream: MediaStream, on: boolean) => stream.getVideoTracks()[0]!.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] })

/** What the camera sees at this moment. */
export async function takePhoto(video: HTMLVideoElement) {
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight)
  canvas.getContext('2d')!.drawImage(video, 0, 0)
  const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.92 })
  return new File([blob], `photo-${Date.now()}.jpg`, { type: blob.type })
}
