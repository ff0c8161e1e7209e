/*
 * Shows a note with its text, the contact it is linked to and the deal it is about. A click on the
 * card fetches the full timeline item by its key and passes it to the note dialog, together with
 * the users given to the card. The deal's title is a link of its own, which either opens the deal
 * or explains that the user is already there.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import type { UserEntry } from '#core/user/users.service';
import type { EntryDetails } from '../../entry-details';
import { SLIM } from '#core/navigation/modal-sizes';
import { NoteTextComponent } from '../../notes/note-text.component';
import type { TimelineItem, TimelineLink } from '../../timeline-item';
import type { NoteDetails } from '../../timeline-note';
import { TimelineService } from '../../timeline.service';
import { CARD, DatedCard } from '../card-base';
import { dealTarget } from '../entry-targets';

@Component({
  selector: 'timeline-item-note',
  imports: [CARD, LowerCasePipe, NoteTextComponent],
  template: `
    <entry-card
      icon="receipt"
      tone="written"
      [date]="eventDate()"
      [by]="eventOwner()?.name"
      [opens]="!!eventDetails().db_key && 'whole'"
      (opened)="showNoteDetails()"
    >
      <span heading>
        <b>{{ title() | translate }}</b>
        @if (linkName(); as name) {
          {{ 'link_to' | translate | lowercase }} {{ name }}
        }
        @if (dealLink()?.link_id) {
          {{ 'about' | translate | lowercase }}
          <b [entryLink]="deal()" [title]="'deal_details' | translate">{{ dealLink()?.title }}</b>
        }
      </span>
      <note-text [note]="eventDetails()" />
      @if (eventDetails().refused) {
        <p class="refused">{{ 'note_refused' | translate }}</p>
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemNoteComponent extends DatedCard {
  readonly title = input.required<string>();
  readonly dealLink = input<TimelineLink>();
  readonly linkName = input<string>();
  readonly eventDetails = input.required<EntryDetails>();
  readonly users = input<readonly UserEntry[]>([]);
  /** True on the deal's own page. */
  readonly openDeal = input<boolean>();
  readonly pipelineType = input<string>();

  readonly #timeline = inject(TimelineService);
  /**
   * `entryLink` accepts a function as well as a destination. On the deal's own page, the link
   * therefore calls the function to show a notice instead of opening the page again; a pipeline
   * type of 'deal' picks the deal wording, and anything else the card wording.
   */
  protected readonly deal = computed(() =>
    this.openDeal()
      ? () => this.notices.show(this.pipelineType() === 'deal' ? 'already_on_deal' : 'already_on_card')
      : dealTarget(this.dealLink()?.link_id),
  );

  protected showNoteDetails(): Promise<void> {
    // The key can be asserted because the template lets the card open only when `db_key` is set.
    return this.open(this.#timeline.getTimelineItem(this.eventDetails().db_key!), 'note_get_error', async (item) => {
      // The cast checks nothing at run time; the lines below rely on the item having the details
      // of a note.
      const timeline = item as unknown as TimelineItem<NoteDetails>;
      // The dialog receives the note's parent under the names `entry_id` and `entry_type`.
      const { parent_id: entry_id, parent_type: entry_type } = timeline.details;
      const params = { timeline, entry_id, entry_type, users: this.users() };
      await this.navigation.openModal('NoteDetailsModalComponent', params, SLIM);
      this.changed();
    });
  }
}
