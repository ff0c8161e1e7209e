/*
 * Picks what stands in for a list: placeholders, an error note or a message that it is empty. The
 * state is derived from the reading that the host passes in, and nothing is stored here. A retry
 * from the note goes straight to that reading, whose signals then change the display again.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Reading } from '#core/requests/reading';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';

/** Shown in place of a list of cards while it is loading or if it is empty, and above it after an error. */
@Component({
  selector: 'read-state',
  imports: [ItemEmptyMessageComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @switch (face()) {
      @case ('loading') {
        <div class="shapes spinner" role="status" [attr.aria-label]="'loading' | translate"><i></i><i></i><i></i></div>
      }
      @case ('failed') {
        <reading-note [failure]="failedText()" (again)="read().again()" />
      }
      @case ('empty') {
        <item-empty-message [message]="emptyText()" />
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
    }
    .shapes {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(260px, 1fr));
      gap: 16px;
      inline-size: 100%;
      padding: 16px;
    }
    .shapes i {
      block-size: 140px;
      border-radius: var(--corner-card);
      background: var(--chip);
    }
  `,
})
export class ReadStateComponent {
  /**
   * Just the three members that are used, so a reading of any kind of list fits.
   */
  readonly read = input.required<Pick<Reading<readonly unknown[]>, 'value' | 'failure' | 'again'>>();
  /** Translation keys. */
  readonly failedText = input.required<string>();
  readonly emptyText = input.required<string>();

  /**
   * The failure is checked first, so the note appears even if an earlier value is still there. No
   * value means loading, and a list of length 0 means empty. "cards" has no case in the template,
   * so nothing is rendered and the host's list stands alone.
   */
  protected readonly face = computed(() => {
    if (this.read().failure()) return 'failed';
    const found = this.read().value();
    return found ? (found.length ? 'cards' : 'empty') : 'loading';
  });
}
