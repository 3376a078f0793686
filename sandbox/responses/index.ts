import { readdirSync } from 'node:fs'
import type { Feature } from '../world'

/**
 * The responses of each feature. Each other file in this folder contains one feature, and is named like the file of its
 * requests in src/api.
 */
export const features: Feature[] = await Promise.all(
  readdirSync(new URL('.', import.meta.url))
    .filter(name => name.endsWith('.ts') && name !== 'index.ts')
    .map(async name => ((await import(/* @vite-ignore */ `./${name}`)) as { default: Feature }).default),
)
