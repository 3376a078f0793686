/** Several forms of one answer: all that it can hold first, no more than it must last. */
export class Forms {
  readonly all: unknown[]
  constructor(...all: unknown[]) {
    this.all = all
  }
}
