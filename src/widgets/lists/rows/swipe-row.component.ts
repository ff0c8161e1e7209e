import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export interface SwipeAction {
  icon: string;
  /** A translation key. */
  name: string;
  run: () => void;
}

/** The width of the uncovered button in pixels; must match the style sheet. */
const BUTTON = 76;
/** A shorter move isn't a swipe yet. */
const SLOP = 10;

/** A row with actions that a swipe uncovers. */
@Component({
  selector: 'swipe-row',
  imports: [TranslatePipe],
  template: `
    @if (action(); as action) {
      <button type="button" [class.at-end]="offset() < 0">
        <i class="icon" aria-hidden="true">{{ action.icon }}</i>
        {{ action.name | translate }}
      </button>
    }
    <div class="content" [style.transform]="offset() ? 'translateX(' + offset() + 'px)' : null"><ng-content /></div>
  `,
  styles: `
    :host {
      flex: 1;
      min-inline-size: 0;
      touch-action: pan-y;
    }
    .content {
      display: flex;
      align-items: center;
      gap: 12px;
    }
    button {
      position: absolute;
      inset-block: 0;
      inset-inline-start: 0;
      display: grid;
      place-content: center;
      justify-items: center;
      gap: 2px;
      inline-size: 76px;
      background: var(--brand);
      color: var(--on-brand);
      font-size: 12px;
      line-height: 16px;
    }
    .at-end {
      inset-inline: auto 0;
    }
  `,
  host: { '(pointerdown)': 'begin($event)', '(click)': 'click($event)' },
})
export class SwipeRowComponent {
  /** The actions uncovered by a swipe to the right (`start`) and to the left (`end`). */
  readonly start = input<SwipeAction>();
  readonly end = input<SwipeAction>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly offset = signal(0);
  protected readonly action = computed(() =>
    this.offset() > 0 ? this.start() : this.offset() < 0 ? this.end() : undefined,
  );
  /** The touch has been handled, so ignore the click that follows. */
  #done = false;

  /** Follows the finger. Listens only during a touch, so that moving a mouse over the rows costs nothing. */
  protected begin({ pointerType, clientX: x, clientY: y, target }: PointerEvent): void {
    this.#done = false;
    if (pointerType !== 'touch') return;
    const before = this.offset();
    const end = new AbortController();
    let swipes = false;
    const move = ({ clientX, clientY }: PointerEvent): void => {
      const aside = clientX - x;
      swipes ||= Math.abs(aside) > SLOP && Math.abs(aside) > Math.abs(clientY - y);
      if (swipes)
        this.offset.set(Math.max(this.end() ? -BUTTON : 0, Math.min(this.start() ? BUTTON : 0, before + aside)));
    };
    const settle = ({ type }: Event): void => {
      end.abort();
      // Handle this tap here: right after a swipe, browsers may not send a click.
      this.#done = !!before && !swipes && type === 'pointerup';
      if (this.#done) this.#tap(target);
      else this.offset.update((offset) => (Math.abs(offset) > BUTTON / 2 ? Math.sign(offset) * BUTTON : 0));
    };
    this.#host.addEventListener('pointermove', move, { signal: end.signal });
    for (const name of ['pointerup', 'pointercancel'])
      this.#host.addEventListener(name, settle, { signal: end.signal });
  }

  protected click(event: MouseEvent): void {
    // Clicks by keyboard have no touch before them; their `detail` is 0.
    const isDone = this.#done && event.detail > 0;
    if (!isDone && !this.offset()) return;
    event.stopPropagation();
    if (!isDone) this.#tap(event.target);
  }

  /** Closes an open row. A tap on its button also runs the action. */
  #tap(target: EventTarget | null): void {
    if ((target as Element).closest('button')) this.action()?.run();
    this.offset.set(0);
  }
}
