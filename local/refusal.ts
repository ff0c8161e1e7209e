/** A request that the service turns down, in words that the client knows. */
export class Refusal extends Error {
  readonly status: number;
  /** Sent in place of the words, where the client can do more with it. */
  readonly details?: object;
  /** Stored although the request is refused, which undoes all that its handler has written. */
  readonly leaves?: () => void;
  /** Sent beside the words. */
  readonly more?: object;

  constructor(status: number, message: string, details?: object, leaves?: () => void, more?: object) {
    super(message);
    this.details = details;
    this.more = more;
    this.status = status;
    this.leaves = leaves;
  }
}

export function refuse(status: number, message: string, leaves?: () => void): never {
  throw new Refusal(status, message, undefined, leaves);
}
