/** Which camera of the phone to open. Its picture is shown in a `<video>` of the page. */
export type CameraFacing = 'back' | 'front'

/** The preferred resolution: photos of small print need about this much. */
const RESOLUTION = { width: { ideal: 2560 }, height: { ideal: 1920 } }

/** Opens the camera and requests permission if necessary. Rejects if it is denied: see `isPermissionDenied`. */
export async function openCamera(facing: CameraFacing): Promise<MediaStream> {
  // only available on secure origins
  if (!navigator.mediaDevices) throw new Error('No camera')
  return navigator.mediaDevices.getUserMedia({
    video: { facingMode: { ideal: facing === 'back' ? 'environment' : 'user' }, ...RESOLUTION },
  })
}

export const closeCamera = (stream: MediaStream) => stream.getTracks().forEach(track => track.stop())

/** Whether the camera has a light. Only reliable once the video is playing. */
export const hasTorch = (stream: MediaStream) =>
  Boolean((stream.getVideoTracks()[0]?.getCapabilities?.() as { torch?: boolean } | undefined)?.torch)

export const setTorch = (stream: MediaStream, on: boolean) =>
  stream.getVideoTracks()[0]!.applyConstraints({ advanced: [{ torch: on } as MediaTrackConstraintSet] })

/** Takes a photo of the current video frame. */
export async function takePhoto(video: HTMLVideoElement) {
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight)
  canvas.getContext('2d')!.drawImage(video, 0, 0)
  const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.92 })
  return new File([blob], `photo-${Date.now()}.jpg`, { type: blob.type })
}
