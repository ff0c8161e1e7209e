/*
 * Shows a property's reserve and lets the user open it from anywhere on the card. Opening fetches
 * the current reserve and passes it to a dialog, whose answer decides what follows: a number from
 * zero up leads to deletion, and any other answer just reports a change. After a deletion, the
 * listeners of `PropertyChanges` are told as well as the timeline.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { PropertyReserveService } from '#deals/property-reserve.service';
import { PropertyChanges } from '#properties/list/property-changes.service';
import type { Entry } from '../../entry-details';
import { SLIM } from '#core/navigation/modal-sizes';
import { OpeningCard } from '../card-base';
import { ContactAvatarComponent } from '../contact-avatar.component';
import { EntryCardComponent } from '../entry-card.component';
import { EntryTermComponent } from '../entry-term.component';

@Component({
  selector: 'timeline-item-property-reserve',
  imports: [ContactAvatarComponent, EntryCardComponent, EntryTermComponent, TranslatePipe],
  template: `
    @let entry = timelineReserve();
    <entry-card
      icon="home"
      [date]="entry.created_at"
      [state]="entry.details.date_status"
      [by]="entry.created_by?.name"
      opens="whole"
      (opened)="openPropertyReserve()"
    >
      <span heading>
        <b>{{ 'property_reserved' | translate }}</b>
        @if (entry.links?.link_id) {
          {{ 'to' | translate }} <b [title]="'view contact' | translate">{{ entry.links?.title }}</b>
        }
        <entry-term [of]="entry.details" />
        @if (entry.details.canceled) {
          <span>. </span><b class="canceled">{{ 'canceled' | translate }}</b>
        }
      </span>
      @if (entry.links?.title) {
        <contact-avatar [contact]="entry.links!" />
      }
    </entry-card>
  `,
  styleUrl: '../card.css',
})
export class TimelineItemPropertyReserveComponent extends OpeningCard {
  readonly timelineReserve = input.required<Entry>();

  readonly #reserves = inject(PropertyReserveService);
  readonly #propertyChanges = inject(PropertyChanges);

  protected openPropertyReserve(): Promise<void> {
    // The card opens unconditionally, so each entry given to it must carry a `reserve_id`.
    const id = this.timelineReserve().details.reserve_id!;
    return this.open(this.#reserves.getReserve(id), 'reserve_error_get', async (reserve) => {
      const answer = await this.navigation.openModal('PropertyReserveDetailsComponent', { reserve }, SLIM);
      // The type is tested because 0 also asks for deletion and a plain truth test would miss it.
      // The number is only a signal: the reserve to delete is the `id` read from the entry.
      if (typeof answer === 'number' && answer >= 0) await this.#deletePropertyReserveItem(id);
      else this.changed();
    });
  }

  async #deletePropertyReserveItem(id: string | number): Promise<void> {
    try {
      // `firstValueFrom` subscribes and so starts the request. It rejects if the stream fails or
      // ends without a value, and the lines below are then skipped, so no change is reported for a
      // failed deletion.
      this.notices.show(await firstValueFrom(this.#reserves.deleteReserve(id)));
      this.#propertyChanges.tell();
      this.changed();
    } catch {
      this.notices.error('error_delete');
    }
  }
}
