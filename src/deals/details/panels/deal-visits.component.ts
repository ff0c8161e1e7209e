/*
 * Lists the deal's visits by property and lets the user add, open or remove them through the
 * calendar services. The rows come from visits, which is the deal's list without the keys held in
 * #removed. Removing hides the row first and then asks the calendar to delete the item; a failure
 * brings it back. Since one calendar item can have several rows, its key alone doesn't identify a
 * row, and the template adds the property's id to track it.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { CalendarItemTypeEnum } from '#calendar/calendar-enums';
import { CalendarItems } from '#calendar/calendar-items.service';
import { CalendarService } from '#calendar/calendar.service';
import type { Contact } from '#contacts/contact';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Deal } from '../../deal';
import { OpenedDeal } from '../opened-deal.service';
import { DealPanelRowComponent } from './deal-panel-row.component';
import { DealPanelComponent } from './deal-panel.component';

/** The visits of a deal, with a row for each property. The page reads the deal again when the calendar changes. */
@Component({
  selector: 'deal-visits',
  imports: [
    DealPanelComponent,
    DealPanelRowComponent,
    LocalizedDatePipe,
    ProfileImageComponent,
    TranslatePipe,
    ViewMoreComponent,
  ],
  template: `
    <deal-panel
      [heading]="'visits' | translate"
      [count]="visits().length"
      [canAdd]="opened.canWrite()"
      (add)="addVisit()"
    >
      <view-more #more [items]="visits()">
        @for (visit of more.shown(); track visit.calendar_item_db_id + ' ' + visit.property?.db_id) {
          <deal-panel-row
            [name]="visit.property?.address || visit.property?.code || ('visit_without_property' | translate)"
            [canRemove]="opened.canWrite()"
            (opened)="openDetailVisit(visit.calendar_item_db_id)"
            (removed)="removeVisit(visit.calendar_item_db_id)"
          >
            <profile-image
              [isProperty]="true"
              [profileImageUrl]="visit.property?.profile_image_url"
              [showIconMoney]="visit.property?.property_situation === 'with_deed'"
            />
            @if (visit.property?.address_complement) {
              {{ visit.property?.address_complement }} ·
            }
            {{ 'visited_in' | translate }} {{ visit.date | localizedDate: 'dd MMM yyyy' }}
            @if (visit.like) {
              <i end class="icon liked" role="img" [attr.aria-label]="'calendar_liked' | translate">thumb_up</i>
            }
            @if (visit.notLike) {
              <i end class="icon disliked" role="img" [attr.aria-label]="'calendar_disliked' | translate">thumb_down</i>
            }
          </deal-panel-row>
        }
      </view-more>
    </deal-panel>
  `,
  styles: `
    .liked {
      color: var(--good);
    }
    .disliked {
      color: var(--danger);
    }
  `,
})
export class DealVisitsComponent {
  readonly deal = input.required<Deal>();
  /**
   * Only handed on to the form for a new visit.
   */
  readonly contact = input<Contact | null>(null);

  protected readonly opened = inject(OpenedDeal);
  readonly #calendar = inject(CalendarService);
  readonly #items = inject(CalendarItems);
  readonly #notices = inject(NoticeService);

  /** Keys of visits that are deleted or being deleted. */
  readonly #removed = signal<readonly string[]>([]);
  /**
   * Runs again when the deal or #removed changes. A deleted visit thus stays hidden even while the
   * deal still lists it.
   */
  protected readonly visits = computed(() =>
    this.deal().visits.filter((visit) => !this.#removed().includes(visit.calendar_item_db_id)),
  );

  protected async addVisit(): Promise<void> {
    await this.#items.openForm({ deal: this.deal(), itemType: CalendarItemTypeEnum.visit, contact: this.contact() });
    // Reached once openForm has settled. Its result isn't looked at, so this runs whatever it was.
    this.opened.historyChanged();
  }

  /**
   * Rows of the same visit share the key and open the same details.
   */
  protected openDetailVisit(key: string): void {
    void this.#items.openDetails(key);
  }

  /**
   * Deletes a visit only if it has a single row. A visit to properties 12 and 13 has two rows with
   * one key, so the count is 2 and the details open instead, with the key of a message. With one
   * row, the deletion goes on.
   */
  protected async removeVisit(key: string): Promise<void> {
    // Deleting cancels the whole visit. Its details lead to the form, which can take off a single property.
    if (this.visits().filter((visit) => visit.calendar_item_db_id === key).length > 1)
      return void this.#items.openDetails(key, 'visit_delete_error');
    // Hiding the row before the request also takes its remove button away, so the user can't start
    // the same deletion again meanwhile.
    this.#removed.update((keys) => [...keys, key]);
    try {
      // Turns an error of the observable into a rejection, which the catch needs.
      await firstValueFrom(this.#calendar.deleteCalendarItem(key));
    } catch (error) {
      // Takes back this key alone. Other visits whose deletion is still running stay hidden.
      this.#removed.update((keys) => keys.filter((other) => other !== key));
      // Returning here keeps the notice of success below from showing after a failure.
      return this.#items.tellRefusal(error, 'visit_delete_error', 'never');
    }
    this.#notices.show('visit_removed');
  }
}
