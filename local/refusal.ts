/** A request that the service turns down, in words that the client knows. */
export class Refusal extends Error {
  readonly status: number;
  /** Sent in place of the words, where the client can do more with it. */
  readonly details?: object;

  constructor(status: number, message: string, details?: object) {
    super(message);
    this.details = details;
    this.status = status;
  }
}

export function refuse(status: number, message: string): never {
  throw new Refusal(status, message);
}
