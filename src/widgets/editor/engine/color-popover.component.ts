/*
 * Offers two rows of colors, one for the text and one for its background, and closes its screen
 * with the first choice made. Each row has a button for the default color, the fixed colors and a
 * free color input; all of them end in the same method, which passes on the row and the color.
 * Applying the color is left to the caller.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';

export interface ChosenColor {
  of: 'text' | 'ground';
  /** Empty stands for the default color. */
  color: string;
}

// prettier-ignore
const NAMES = ['editor_gray', 'editor_red', 'editor_orange', 'editor_yellow', 'editor_green', 'editor_blue', 'editor_purple'];
/**
 * Colors and names are matched by position, so both lists must keep the order and length of NAMES:
 * the third color, #e65100 or #ffe0b2, is announced as "editor_orange". "as const" keeps "text"
 * and "ground" as literal types, which choose() requires.
 */
const PALETTES = [
  {
    of: 'text',
    title: 'editor_text_color',
    colors: ['#6b7280', '#c62828', '#e65100', '#b58900', '#2e7d32', '#1565c0', '#6a1b9a'],
  },
  {
    of: 'ground',
    title: 'editor_ground_color',
    colors: ['#e5e7eb', '#ffcdd2', '#ffe0b2', '#fff59d', '#c8e6c9', '#bbdefb', '#e1bee7'],
  },
] as const;

/** Chooses the color of the text or of its background. */
@Component({
  selector: 'color-popover',
  imports: [TranslatePipe],
  template: `
    @for (palette of palettes; track palette.of) {
      <h2>{{ palette.title | translate }}</h2>
      <div role="group" [attr.aria-label]="palette.title | translate">
        <button type="button" [title]="'editor_usual' | translate" (click)="choose(palette.of, '')">
          <i class="icon" aria-hidden="true">format_color_reset</i>
        </button>
        @for (color of palette.colors; track color) {
          <button
            type="button"
            [style.background]="color"
            [title]="names[$index]! | translate"
            (click)="choose(palette.of, color)"
          >
            <span class="visually-hidden">{{ names[$index]! | translate }}</span>
          </button>
        }
        <label [title]="'editor_other_color' | translate">
          <i class="icon" aria-hidden="true">colorize</i>
          <input
            #own
            type="color"
            [attr.aria-label]="'editor_other_color' | translate"
            (change)="choose(palette.of, own.value)"
          />
        </label>
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 4px 12px 12px;
    }
    h2 {
      margin: 8px 0 6px;
      color: var(--ink-second);
      font-size: 12px;
    }
    div {
      display: flex;
      gap: 4px;
    }
    button,
    label {
      position: relative;
      display: grid;
      place-items: center;
      inline-size: 32px;
      block-size: 32px;
      border: 1px solid var(--line);
      border-radius: 6px;
      color: var(--ink-quiet);
    }
    label:has(:focus-visible) {
      outline: 2px solid var(--brand-second);
    }
    input {
      position: absolute;
      inset: 0;
      inline-size: 100%;
      block-size: 100%;
      opacity: 0;
      cursor: pointer;
    }
  `,
})
export class ColorPopoverComponent {
  readonly screen = inject<Screen<ChosenColor>>(Screen);
  protected readonly palettes = PALETTES;
  protected readonly names = NAMES;

  /**
   * There is no separate confirmation. The free color input calls this on "change", not on
   * "input", so dragging in the picker doesn't close the popover early. With an empty color,
   * Commands removes the color instead of setting one.
   */
  protected choose(of: ChosenColor['of'], color: string): void {
    this.screen.close({ of, color });
  }
}
