const FIRST_PAUSE = 5_000;
const LONGEST_PAUSE = 300_000;

/** Tries something again after a pause that doubles each time. */
export class LaterTries {
  readonly #work: () => void;
  #pause = FIRST_PAUSE;
  #timer?: ReturnType<typeof setTimeout>;

  constructor(work: () => void) {
    this.#work = work;
  }

  tryLater(): void {
    this.stop();
    this.#timer = setTimeout(this.#work, this.#pause);
    this.#pause = Math.min(this.#pause * 2, LONGEST_PAUSE);
  }

  /** It has worked, or may work now: the next failure is followed by the shortest pause. */
  startOver(): void {
    this.#pause = FIRST_PAUSE;
  }

  stop(): void {
    clearTimeout(this.#timer);
  }
}
