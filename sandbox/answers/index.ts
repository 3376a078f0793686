import type { Feature } from '../world'
import core from './core'

/** The answers of each feature, named as in src/api. */
export const features: Feature[] = [core]
