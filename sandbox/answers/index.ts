import { readdirSync } from 'node:fs'
import type { Feature } from '../world'

/** The responses of each feature. Every other file of this folder is one feature, named as in src/api. */
export const features: Feature[] = await Promise.all(
  readdirSync(new URL('.', import.meta.url))
    .filter(name => name.endsWith('.ts') && name !== 'index.ts')
    .map(async name => ((await import(/* @vite-ignore */ `./${name}`)) as { default: Feature }).default),
)
