/*
 * Renders a row of tabs whose selection is shared with the parent through a two-way model. Clicks
 * and keys both just set that model; the template then moves the highlight and the single tab
 * stop, and an effect scrolls the chosen tab to the middle. The content of the tabs is left to the
 * parent, which reads the selected value.
 */
import { afterRenderEffect, Component, ElementRef, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/**
 * The value identifies a tab: it tracks the button and is compared with the selection, so it must
 * be unique within a bar.
 */
export interface Tab {
  value: string;
  /** A translation key. */
  name: string;
  disabled?: boolean;
  /** Shows a dot for something new in this tab. */
  marked?: boolean;
}

/** The tabs of a record. Arrow keys move between the tabs; Tab moves on into the content. */
@Component({
  selector: 'tab-bar, [tabBar]',
  imports: [TranslatePipe],
  template: `
    @for (tab of tabs(); track tab.value) {
      <button
        type="button"
        role="tab"
        [class.actived]="tab.value === selected()"
        [attr.aria-selected]="tab.value === selected()"
        [tabindex]="tab.value === selected() ? 0 : -1"
        [disabled]="tab.disabled"
        (click)="selected.set(tab.value)"
      >
        {{ tab.name | translate }}
        @if (tab.marked) {
          <span class="alert-match"></span>
        }
      </button>
    }
  `,
  styles: `
    :host {
      display: flex;
      gap: 28px;
      padding-inline: 32px;
      border-block-end: 1px solid var(--line);
      background: var(--card);
      overflow-x: auto;
      scrollbar-width: none;
    }
    button {
      position: relative;
      min-inline-size: 44px;
      min-block-size: 44px;
      color: var(--ink-second);
      font-weight: 550;
      white-space: nowrap;
    }
    .alert-match {
      display: inline-block;
      inline-size: 8px;
      block-size: 8px;
      border-radius: 50%;
      background: var(--badge);
      vertical-align: top;
    }
    button:disabled {
      opacity: 0.5;
    }
    button:enabled:hover {
      color: var(--ink);
    }
    button:focus-visible {
      outline-offset: -4px;
    }
    button[aria-selected='true'] {
      color: var(--brand);
    }
    button[aria-selected='true']::after {
      content: '';
      position: absolute;
      inset: auto 0 0;
      block-size: 3px;
      border-radius: 3px 3px 0 0;
      background: var(--brand);
    }
    @media (max-width: 719px) {
      :host {
        gap: 0;
        padding-inline: 4px;
      }
      button {
        flex: 1 0 auto;
        padding-inline: 8px;
        min-block-size: 48px;
        font-size: 15px;
      }
      button:only-child {
        flex: none;
      }
      button[aria-selected='true']::after {
        inset-inline: 8px;
      }
    }
  `,
  host: { role: 'tablist', '(keydown)': 'onKey($event)' },
})
export class TabBarComponent {
  readonly tabs = input.required<readonly Tab[]>();
  readonly selected = model.required<string>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    // Where the tabs need to scroll, keep the chosen one in the middle, even after the tabs change.
    afterRenderEffect(() => {
      // These two reads only register dependencies. The positions below come from the DOM, which
      // signals can't track.
      this.tabs();
      this.selected();
      const tab = this.#host.querySelector('[aria-selected=true]')?.getBoundingClientRect();
      const bar = this.#host.getBoundingClientRect();
      // Half the difference of the summed edges is the distance between the two centers. A tab
      // from 300 to 400 in a bar from 0 to 360 gives (700 - 360) / 2 = 170, which moves its center
      // from 350 to 180. The browser limits the result at both ends.
      if (tab) this.#host.scrollLeft += (tab.left + tab.right - bar.left - bar.right) / 2;
    });
  }

  protected onKey(event: KeyboardEvent): void {
    // Disabled tabs are left out, so the arrows skip them and the positions match the enabled
    // buttons queried below.
    const tabs = this.tabs().filter(({ disabled }) => !disabled);
    const last = tabs.length - 1;
    const at = tabs.findIndex(({ value }) => value === this.selected());
    // The arrows wrap around. With three enabled tabs, ArrowRight on position 2 gives 0 and
    // ArrowLeft on 0 gives 2.
    const to = { ArrowRight: at === last ? 0 : at + 1, ArrowLeft: at === 0 ? last : at - 1, Home: 0, End: last }[
      event.key
    ];
    // Other keys, such as Tab, keep their normal effect.
    if (to === undefined) return;
    event.preventDefault();
    this.selected.set(tabs[to]!.value);
    // Focus follows the selection at once; a button with tabindex -1 can still be focused by code.
    this.#host.querySelectorAll<HTMLElement>('button:enabled')[to]!.focus();
  }
}
