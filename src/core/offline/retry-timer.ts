const FIRST_PAUSE = 5_000;
const LONGEST_PAUSE = 300_000;

/** Repeats work after a pause, which doubles with each failure. */
export class RetryTimer {
  readonly #work: () => void;
  #pause = FIRST_PAUSE;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(work: () => void) {
    this.#work = work;
  }

  schedule(): void {
    this.stop();
    this.#timer = setTimeout(this.#work, this.#pause);
    this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE);
  }

  /** Call it after a success, or when the connection is back: the next pause is the shortest one. */
  reset(): void {
    this.#pause = FIRST_PAUSE;
  }

  stop(): void {
    clearTimeout(this.#timer);
  }
}
