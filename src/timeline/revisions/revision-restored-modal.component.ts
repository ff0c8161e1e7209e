/*
 * Names the restored record, lists the remarks that came with the restore, and passes the user's
 * choice on through `screen.close()`. It opens nothing itself: the revisions page waits for the
 * result and goes to the record if that is true.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { RestoreRemark, Revision } from '../revision';

/** Confirms that a record was restored. Closes with true if the user wants to open it. */
@Component({
  selector: 'revision-restored-modal',
  imports: [TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">check_circle</i>
    <h2>{{ 'revision_restored_title' | translate }}</h2>
    <p>{{ about() }}</p>
    @for (remark of remarks(); track remark.text) {
      <p class="remark">{{ remark.text | translate: { names: remark.names.join(', ') } }}</p>
    }
    <footer>
      <button type="button" class="button" (click)="screen.close(false)">{{ 'close' | translate }}</button>
      <button type="button" class="button main" (click)="screen.close(true)">
        {{ 'revision_view_record' | translate }}
      </button>
    </footer>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 8px;
      padding: 24px;
      text-align: center;
      overflow-wrap: anywhere;
    }
    .icon {
      color: var(--good);
      font-size: 40px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
    }
    p {
      margin: 0 0 12px;
      color: var(--ink-second);
    }
    .remark {
      padding: 8px 12px;
      border-radius: 8px;
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    footer {
      display: flex;
      gap: 8px;
    }
  `,
})
export class RevisionRestoredModalComponent {
  readonly revisionItem = input.required<Revision>();
  /**
   * Each remark becomes a paragraph, with its names joined into the translated text. The empty
   * default shows none.
   */
  readonly remarks = input<readonly RestoreRemark[]>([]);
  readonly screen = inject<Screen<boolean>>(Screen);

  /**
   * Types of records differ in their fields, so the first one that isn't empty names the record.
   * The day in `since` takes precedence over the date of the revision. With an empty name, the
   * title "House", no `since` and the date "2024-05-07", the line reads "House · 2024-05-07".
   * Missing parts leave no separator behind.
   */
  protected readonly about = computed(() => {
    const { since, details } = this.revisionItem();
    const { name, title, address, code, date } = details;
    return [name || title || address || code, since ?? date].filter(Boolean).join(' · ');
  });
}
