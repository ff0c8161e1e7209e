const HOLD = 450;
const STILL = 10;

/** Recognizes a long press, as opposed to a tap, a drag or a scroll. */
export class LongPress {
  #end?: AbortController;
  #done = false;

  begin({ clientX, clientY, button }: PointerEvent, pressed?: () => void): void {
    this.#end?.abort();
    this.#done = false;
    if (!pressed || button !== 0) return;
    const end = (this.#end = new AbortController());
    const timer = setTimeout(() => {
      end.abort();
      this.#done = true;
      pressed();
    }, HOLD);
    end.signal.addEventListener('abort', () => clearTimeout(timer));
    const listen = { signal: end.signal, passive: true };
    for (const name of ['pointerup', 'pointercancel']) document.addEventListener(name, () => end.abort(), listen);
    document.addEventListener(
      'pointermove',
      (event) => Math.hypot(event.clientX - clientX, event.clientY - clientY) > STILL && end.abort(),
      listen,
    );
  }

  /** Whether the current click is only the end of a long press. */
  endsWithClick(): boolean {
    const done = this.#done;
    this.#done = false;
    return done;
  }
}
