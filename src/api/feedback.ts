import { record, text } from '@/utils/server/read'
import { request } from '@/utils/server/request'
import type { UploadOptions } from '@/utils/server/upload'

export interface Feedback {
  title: string
  content: string
  /** An e-mail address. */
  contact: string
  /** Addresses of screenshots that have gone up. */
  images: readonly string[]
}

export const submitFeedback = (feedback: Feedback) => request.post('user/feedback', feedback, { noAuth: true })

export async function uploadScreenshot(picture: File, options: Pick<UploadOptions, 'onProgress' | 'signal'>) {
  const { data } = await request.uploadFile('user/upload/image', picture, {}, { ...options, read: record({ url: text }) })
  return data.url
}
