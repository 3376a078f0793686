/** Several variants of one response: the first has all fields, the last only the required ones. */
export class Forms {
  readonly all: unknown[]
  constructor(...all: unknown[]) {
    this.all = all
  }
}
