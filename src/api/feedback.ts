import { backend } from '@/utils/server/backend'

export interface Feedback {
  title: string
  content: string
  /** An e-mail address. */
  contact: string
  /** Addresses of screenshots that have gone up. */
  images: readonly string[]
}

export const submitFeedback = (feedback: Feedback) => backend.post('user/feedback', feedback, { noAuth: true, onLostResponse: 'unknown' })
