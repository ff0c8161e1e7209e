/*
 * Shows one note in full, with buttons to edit or delete it unless its `editable` is false.
 * Editing opens the form in another modal, and deleting starts from the options popover. While a
 * deletion runs, the `deleting` signal replaces the buttons with a turning icon and makes
 * `mayClose` return false.
 */
import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import type { UserEntry } from '#core/user/users.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { SLIM_FORM } from '#core/navigation/modal-sizes';
import type { TimelineItem } from '../timeline-item';
import type { TimelineNote } from '../timeline-note';
import { TimelineService } from '../timeline.service';
import { NoteTextComponent } from './note-text.component';

/**
 * With a single option, `showOptions` can take any choice as the wish to delete. A second option
 * would need a check of which one was chosen.
 */
const OPTIONS = [{ name: 'delete', icon: 'delete', enabled: true }];

/** Shows a whole note. Closes with true if it was deleted. */
@Component({
  selector: 'note-details-modal',
  imports: [LocalizedDatePipe, NoteTextComponent, PageHeaderComponent, TranslatePipe],
  template: `
    @let note = timeline();
    <page-header [title]="'note' | translate">
      @if (deleting()) {
        <i class="icon turning" role="status" [attr.aria-label]="'wait' | translate">autorenew</i>
      } @else if (note.editable !== false) {
        <button type="button" class="icon-button" [attr.aria-label]="'edit' | translate" (click)="editNote()">
          <i class="icon" aria-hidden="true">edit</i>
        </button>
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="'actions' | translate"
          (click)="showOptions($event)"
        >
          <i class="icon" aria-hidden="true">more_vert</i>
        </button>
      }
    </page-header>
    <article>
      <small>
        {{ note.created_at | localizedDate: 'dd MMM y, H:mm' }}
        @if (note.created_by; as author) {
          {{ 'by' | translate }} {{ author.name }}
        }
      </small>
      <note-text
        id="detailsContent"
        [note]="note.details"
        [leadsToUsers]="true"
        (userChosen)="openUserProfile($event)"
      />
      @if (note.links?.title; as deal) {
        <p><i class="icon" role="img" [attr.aria-label]="'deal' | translate">monetization_on</i>{{ deal }}</p>
      }
    </article>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    article {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 12px;
      min-block-size: 160px;
      padding: 16px;
      overflow: auto;
    }
    small {
      color: var(--ink-quiet);
    }
    p {
      display: flex;
      gap: 8px;
      margin: 0;
      padding-block-start: 12px;
      border-block-start: 1px solid var(--line);
      color: var(--ink-second);
    }
  `,
})
export class NoteDetailsModalComponent {
  readonly timeline = input.required<TimelineItem<TimelineNote>>();
  /**
   * This and the next two inputs are only handed on to the form in `editNote`. What is shown here
   * comes from `timeline` alone.
   */
  readonly entry_id = input.required<string>();
  readonly entry_type = input.required<string>();
  readonly users = input<readonly UserEntry[]>([]);
  readonly screen = inject<Screen<true>>(Screen);

  readonly #service = inject(TimelineService);
  readonly #notices = inject(NoticeService);
  readonly #navigation = inject(Navigation);
  protected readonly deleting = signal(false);

  constructor() {
    // Wait for the deletion, because the opener reloads its entries when this modal closes.
    this.screen.mayClose = () => !this.deleting();
  }

  protected async openUserProfile(nickname: string): Promise<void> {
    // The profile is pushed only after `makeRoom` has agreed, so its answer must be awaited first.
    if (await this.#navigation.makeRoom()) await this.#navigation.push('user-profile', { nickname });
  }

  protected async editNote(): Promise<void> {
    const [timeline, entry_id, entry_type, users] = [this.timeline(), this.entry_id(), this.entry_type(), this.users()];
    const params = { action: 'PUT' as const, timeline, entry_id, entry_type, users };
    // The form gives true only after saving. This modal then closes without a result, because true
    // would tell the opener that the note was deleted. If the form is cancelled, the note stays
    // open.
    if (await this.#navigation.openModal('NoteFormModalComponent', params, SLIM_FORM)) this.screen.close();
  }

  protected async showOptions(event: Event): Promise<void> {
    // Without a choice nothing happens. With one, the request starts without a further question
    // from this component.
    if (await this.#navigation.openPopover(PopoverMenuComponent, { items: OPTIONS }, { event }))
      await this.#deleteNote();
  }

  async #deleteNote(): Promise<void> {
    // Read once, so that the id, the type and the content sent all belong to the same note.
    const note = this.timeline();
    this.deleting.set(true);
    try {
      // The service gets copies of the note and of its details, so fields set on them there don't
      // change the note on display. Deeper objects, such as the list of mentioned users, are still
      // shared. `firstValueFrom` also rejects if the request completes without a value, which then
      // counts as a failure.
      await firstValueFrom(
        this.#service.deleteTimelineItem(note.db_id, note.type, { ...note, details: { ...note.details } }),
      );
      this.screen.close(true);
    } catch {
      // Every failure gets the same message, and the note stays open for another try.
      this.#notices.error('note_delete_error');
    }
    // Also reached after a failure, so that the buttons return and the modal can be closed again.
    this.deleting.set(false);
  }
}
