import { Component, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

export interface SwipeAction {
  icon: string;
  /** A translation key. */
  name: string;
  run: () => void;
}

/** How wide the button is that a swipe uncovers, in pixels; the style sheet draws the same. */
const BUTTON = 76;
/** A finger that moves less has not decided yet. */
const SLOP = 10;

/** A row that a finger pushes aside to what can be done with it. */
@Component({
  selector: 'swipe-row',
  imports: [TranslatePipe],
  template: `
    @if (offset() > 0 ? start() : offset() < 0 ? end() : undefined; as action) {
      <button type="button" [class.at-end]="offset() < 0" (click)="action.run()">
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
  host: {
    '(pointerdown)': 'begin($event)',
    '(pointermove)': 'move($event)',
    '(pointerup)': 'settle()',
    '(pointercancel)': 'settle()',
    '(click)': 'click($event)',
  },
})
export class SwipeRowComponent {
  /** What shows when the row goes to the right, and when it goes to the left. */
  readonly start = input<SwipeAction>();
  readonly end = input<SwipeAction>();
  protected readonly offset = signal(0);
  #from?: { x: number; y: number; offset: number; swipes: boolean } | undefined;

  protected begin({ pointerType, clientX: x, clientY: y }: PointerEvent): void {
    if (pointerType === 'touch') this.#from = { x, y, offset: this.offset(), swipes: false };
  }

  protected move({ clientX, clientY }: PointerEvent): void {
    const from = this.#from;
    if (!from) return;
    const aside = clientX - from.x;
    from.swipes ||= Math.abs(aside) > SLOP && Math.abs(aside) > Math.abs(clientY - from.y);
    if (from.swipes) this.offset.set(Math.max(this.end() ? -BUTTON : 0, Math.min(this.start() ? BUTTON : 0, from.offset + aside)));
  }

  protected settle(): void {
    this.#from = undefined;
    this.offset.update((offset) => (Math.abs(offset) > BUTTON / 2 ? Math.sign(offset) * BUTTON : 0));
  }

  /** A tap on a row that stands aside only brings it back. */
  protected click(event: Event): void {
    if (!this.offset()) return;
    event.stopPropagation();
    this.offset.set(0);
  }
}
