/*
 * Renders the buttons of a toolbar and reports clicks, leaving the work itself to the parent. A
 * ResizeObserver measures the host and one button; these two signals feed a chain of computed
 * values that picks the first row, adds the unfolded and the indispensable buttons, and finds the
 * one button that Tab reaches. The parent passes the pressed states in and gets clicks back
 * through an output, except for the dots button, which only folds and unfolds the rest here.
 */
import { Component, computed, DestroyRef, ElementRef, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PlatformService } from '#core/environment/platform.service';
import { BUTTONS, buttonsFor, fitting, type EditorButton, type EditorToolbar, type OwnButton } from './toolbars';

/**
 * In pixels, on each side. The styles and the count of fitting buttons share it, so the two can't
 * drift apart.
 */
const PADDING = 4;

/** Shows as many buttons as fit. Tab reaches the toolbar once; arrow keys move between the buttons. */
@Component({
  selector: 'editor-toolbar',
  imports: [TranslatePipe],
  template: `
    @for (button of buttons(); track button.id) {
      <button
        #element
        type="button"
        class="icon-button"
        [tabIndex]="button.id === stop() ? 0 : -1"
        [title]="button.name | translate"
        [disabled]="button.off"
        [attr.aria-label]="button.name | translate"
        [attr.aria-pressed]="button.id === 'dots' ? unfolded() : pressed()[button.id]"
        (mousedown)="$event.preventDefault()"
        (focus)="visited.set(button.id)"
        (click)="button.id === 'dots' ? unfolded.set(!unfolded()) : run.emit({ button: button.id, element })"
      >
        @if (button.icon.includes('/')) {
          <img [src]="button.icon" alt="" width="20" height="20" />
        } @else {
          <i class="icon" aria-hidden="true">{{ button.icon }}</i>
        }
      </button>
      @if (button.id === 'dots' && hasSecondRow()) {
        <span></span>
      }
    }
  `,
  styles: `
    :host {
      position: sticky;
      z-index: 1;
      inset-block-start: var(--editor-toolbar-top, 0);
      display: flex;
      flex-wrap: wrap;
      gap: 2px 0;
      padding: ${PADDING}px;
      border-block-end: 1px solid var(--line);
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
    }
    span {
      flex-basis: 100%;
    }
    :host button {
      margin: 0;
      color: var(--ink-second);
    }
    button[aria-pressed='true'] {
      background: var(--brand-third);
      color: var(--brand);
    }
    button:disabled {
      background: none;
      opacity: 0.4;
    }
    :focus-visible {
      outline-offset: -2px;
    }
  `,
  host: {
    role: 'toolbar',
    '(keydown.arrowRight)': 'step(1)',
    '(keydown.arrowLeft)': 'step(-1)',
  },
})
export class EditorToolbarComponent {
  readonly toolbar = input.required<EditorToolbar>();
  readonly ownButton = input<OwnButton>();
  readonly pressed = input.required<Partial<Record<EditorButton, boolean>>>();
  readonly run = output<{ button: Exclude<EditorButton, 'dots'>; element: Element }>();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #installed = inject(PlatformService).isInstalledApp;
  readonly #width = signal(innerWidth);
  /** How many buttons fit into a row. */
  readonly #room = signal(Infinity);
  protected readonly unfolded = signal(false);
  protected readonly visited = signal<EditorButton | undefined>(undefined);

  readonly #first = computed(() => fitting(buttonsFor(this.toolbar(), this.#width(), this.#installed), this.#room()));
  /**
   * If something follows the dots, the template puts a full-width span after them to force a line
   * break.
   */
  protected readonly hasSecondRow = computed(() => this.#first().at(-1) !== 'dots');
  protected readonly buttons = computed(() => {
    const { source, table } = this.pressed();
    const first = this.#first();
    // Appends the whole toolbar, even buttons that the first row has already; the Set below drops
    // the repeats and keeps the earlier position.
    const folded = first.includes('dots') && this.unfolded() ? this.toolbar().full : [];
    // Always offered: the button that leaves the source, and inside a table the one that changes it.
    const needed: EditorButton[] = source ? ['source'] : table ? ['table'] : [];
    return [...new Set([...first, ...folded, ...needed])].flatMap((id) => {
      // Without an own button, "bind" has no face, and the empty array makes flatMap leave it out.
      const face = id === 'bind' ? this.ownButton() : { icon: BUTTONS[id][0], name: BUTTONS[id][1] };
      return face ? { id, ...face, off: !!source && id !== 'source' && id !== 'dots' } : [];
    });
  });
  protected readonly stop = computed(() => {
    const usable = this.buttons().filter(({ off }) => !off);
    // Falls back to the first usable button when the visited one is gone or disabled, so Tab can
    // still enter the toolbar.
    return (usable.find(({ id }) => id === this.visited()) ?? usable[0])?.id;
  });

  constructor() {
    const sizes = new ResizeObserver(() => {
      this.#width.set(this.#host.offsetWidth);
      // While the toolbar is hidden this is 0; the former room is kept then, which also avoids
      // dividing by zero.
      const button = this.#host.querySelector('button')?.offsetWidth;
      // clientWidth includes the padding: 400 pixels with buttons of 32 give (400 - 8) / 32 =
      // 12.25, so 12 fit.
      if (button) this.#room.set(Math.floor((this.#host.clientWidth - 2 * PADDING) / button));
    });
    sizes.observe(this.#host);
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
  }

  protected step(by: number): void {
    const buttons = [...this.#host.querySelectorAll<HTMLElement>('button:enabled')];
    // Wraps at both ends: of 5 buttons, the last gives 5 % 5 = 0, and the first gives -1 when
    // stepping back, which at() reads as the last.
    buttons.at((buttons.indexOf(document.activeElement as HTMLElement) + by) % buttons.length)?.focus();
  }
}
