/*
 * Shows the key figures of a property in a strip that scrolls sideways. The figures are computed
 * from the property, with a range written as one text. For the mouse, the host's events form a
 * small state machine around #lastClientX: pressing sets it, moving scrolls by the distance since
 * the last event, and releasing or leaving clears it.
 */
import { Component, computed, ElementRef, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Property } from '../../property';
import { keyFigures, unitOf } from './property-facts';

/** The key figures of a property in one row, which can be swiped or dragged with the mouse. */
@Component({
  selector: 'slide-item',
  imports: [TranslatePipe],
  template: `
    @for (figure of figures(); track figure.icon) {
      <div>
        <i class="icon" aria-hidden="true">{{ figure.icon }}</i>
        <b>{{ figure.text }}</b>
        <small>{{ figure.caption | translate }}</small>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      --fade: 24px;
      gap: 24px;
      padding-inline-end: var(--fade);
      overflow-x: auto;
      scrollbar-width: none;
      /* A faded edge shows that there is more. */
      mask-image: linear-gradient(to left, transparent, #000 var(--fade));
      white-space: nowrap;
      user-select: none;
    }
    :host(:empty) {
      display: none;
    }
    div {
      display: grid;
      flex: none;
      grid-template-columns: auto auto;
      align-items: center;
      column-gap: 10px;
    }
    .icon {
      grid-row: span 2;
      color: var(--brand-second);
      font-size: 24px;
    }
    b {
      font-size: 16px;
      font-weight: 650;
      font-variant-numeric: tabular-nums;
    }
    small {
      color: var(--ink-quiet);
      font-size: 12px;
      line-height: 16px;
    }
    @media (max-width: 719px) {
      :host {
        --fade: 16px;
        gap: 12px;
        margin-inline: -16px;
        padding-inline-start: 16px;
      }
      div {
        grid-template-columns: auto;
      }
      .icon {
        display: none;
      }
    }
  `,
  host: {
    // Focusable, so that the arrow keys scroll it.
    tabindex: '0',
    '(mousedown)': 'enableSlide($event)',
    '(mousemove)': 'moveSlide($event)',
    '(mouseup)': 'disableSlide()',
    '(mouseleave)': 'disableSlide()',
  },
})
export class SlideItemComponent {
  readonly property = input.required<Property>();

  readonly #strip = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Undefined while no button is held. A position of 0 is valid at the window's left edge, so it
   * can't mean "not dragging".
   */
  #lastClientX?: number;

  protected readonly figures = computed(() => {
    const unit = ` ${unitOf(this.property())}`;
    return keyFigures(this.property()).map((figure) => {
      // The set removes an equal end: 2 and 2 become "2", while 1 and 3 become "1-3".
      const ends = [...new Set([figure.min, figure.max])].join('-');
      // The unit brings its own leading space, and goes behind the whole range once.
      return { ...figure, text: ends + (figure.isArea ? unit : '') };
    });
  });

  protected enableSlide({ clientX }: MouseEvent): void {
    this.#lastClientX = clientX;
  }

  protected disableSlide(): void {
    // Also called when the pointer leaves the strip, since a release outside would not be noticed
    // here and the strip would go on following the mouse.
    this.#lastClientX = undefined;
  }

  protected moveSlide({ clientX }: MouseEvent): void {
    if (this.#lastClientX === undefined) return;
    // Subtracting makes the content follow the pointer: a move from 100 to 90 raises scrollLeft by
    // 10 and reveals what is on the right.
    this.#strip.scrollLeft -= clientX - this.#lastClientX;
    // The next event measures from here. With the starting point kept, each move would add the
    // whole distance again.
    this.#lastClientX = clientX;
  }
}
