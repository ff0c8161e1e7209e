/*
 * Shows an explanation in a native popover next to its button. Hover, focus and click lead to
 * `show`; leaving, blur and Escape lead to `hide`. The popover is opened first and then measured
 * and placed, within the same call.
 */
import { Component, type ElementRef, input, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * Pixels between the button and the bubble.
 */
const GAP = 6;
/**
 * Least distance in pixels from the top and the sides of the window. The stylesheet's `100vw -
 * 16px` leaves this room on both sides.
 */
const EDGE = 8;
/**
 * Shared by all instances, so that each `aria-describedby` points to its own bubble.
 */
let nextId = 0;

/** A label or icon with an explanation, which appears on hover, focus or tap. */
@Component({
  selector: 'tooltip-text',
  imports: [TranslatePipe],
  template: `
    <button
      #trigger
      type="button"
      [attr.aria-describedby]="id"
      [attr.aria-label]="label() ? null : (message() | translate)"
      (pointerenter)="show()"
      (pointerleave)="hide()"
      (focus)="show()"
      (blur)="hide()"
      (click)="show()"
      (keydown.escape)="onEscape($event)"
    >
      @if (icon_lft(); as glyph) {
        <i class="icon" aria-hidden="true">{{ glyph }}</i>
      }
      {{ label() }}
      @if (icon() || icon_rt(); as glyph) {
        <i class="icon" aria-hidden="true">{{ glyph }}</i>
      }
    </button>
    <span #bubble popover="auto" role="tooltip" [id]="id">{{ message() | translate }}</span>
  `,
  styles: `
    :host {
      display: inline-flex;
    }
    button {
      position: relative;
      display: inline-flex;
      align-items: center;
      gap: 4px;
      border-radius: 4px;
      cursor: help;
    }
    /* Makes the clickable area larger than the icon. */
    button::after {
      content: '';
      position: absolute;
      inset: -11px;
    }
    .icon {
      color: var(--ink-quiet);
      font-size: 18px;
    }
    [popover] {
      position: fixed;
      inset: auto;
      max-inline-size: min(280px, 100vw - 16px);
      margin: 0;
      padding: 8px 12px;
      border: 0;
      border-radius: var(--corner);
      background: var(--ink);
      color: #fff;
      font-size: 13px;
      font-weight: 400;
      line-height: 18px;
      pointer-events: none;
    }
  `,
})
export class TooltipTextComponent {
  /** A translation key. */
  readonly message = input('');
  /** Already in the user's language. */
  readonly label = input('');
  /**
   * Takes precedence over `icon_rt`, which fills the same place after the label; `icon_lft` goes
   * before it.
   */
  readonly icon = input('');
  readonly icon_rt = input('');
  readonly icon_lft = input('');

  protected readonly id = `tooltip-${nextId++}`;
  protected readonly trigger = viewChild.required<ElementRef<HTMLElement>>('trigger');
  protected readonly bubble = viewChild.required<ElementRef<HTMLElement>>('bubble');

  protected show(): void {
    const bubble = this.bubble().nativeElement;
    // A single tap can bring pointerenter, focus and click; those that find the bubble open do
    // nothing. Without a message there is nothing to open.
    if (this.#isOpen() || !this.message()) return;
    // Must precede the measuring: a closed popover isn't rendered, so its width and height would
    // be 0.
    bubble.showPopover();
    const { left, top, bottom, width } = this.trigger().nativeElement.getBoundingClientRect();
    const { offsetWidth, offsetHeight } = bubble;
    // Above the icon, so that a finger doesn't cover the text; below where there is no room.
    const y = top - offsetHeight - GAP;
    // With a button from 30 to 48 and a bubble 34 high, `y` is -10, so the bubble goes below, at
    // 54px.
    bubble.style.top = `${y < EDGE ? bottom + GAP : y}px`;
    // Centered on the button, then kept inside the window. In a window of 400, a bubble of 200 for
    // a button at 380 with width 18 would start at 289, but is held at 192.
    bubble.style.left = `${Math.max(EDGE, Math.min(innerWidth - offsetWidth - EDGE, left + width / 2 - offsetWidth / 2))}px`;
  }

  protected hide(): void {
    if (this.#isOpen()) this.bubble().nativeElement.hidePopover();
  }

  /** Escape closes the explanation, not the dialog around it. */
  protected onEscape(event: Event): void {
    // While no bubble is open, the key keeps its default, so a dialog around it can still close.
    if (!this.#isOpen()) return;
    event.preventDefault();
    this.hide();
  }

  /** Asks the element, because the browser also closes the popover by itself. */
  #isOpen(): boolean {
    return this.bubble().nativeElement.matches(':popover-open');
  }
}
