/** Several variants of one response: the first has all fields, the last only the required ones. */
export class ResponseVariants {
  readonly variants: unknown[]
  constructor(...all: unknown[]) {
    this.variants = all
  }
}
