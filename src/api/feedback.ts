/*
 * Posts feedback to the server without requiring sign-in.
 */
import { backend } from '@/utils/server/backend'

export interface Feedback {
  title: string
  content: string
  /** Email address. */
  contact: string
  /** URLs of uploaded screenshots. */
  images: readonly string[]
}

/**
 * Screenshots must be uploaded beforehand, since `images` carries only their URLs.
 */
export const submitFeedback = (feedback: Feedback) =>
  backend.post('user/feedback', feedback, { noAuth: true, onLostResponse: 'repeatable' })
