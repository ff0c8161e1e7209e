/*
 * Lists won deals as rows under the shared card frame. One cardData object feeds both: home-card
 * receives it whole, while the template reads its value and treats a missing one as an empty list,
 * which brings up the celebration placeholder. A click on a row goes to the deal's details with
 * its db_id, the same key that identifies the row when the list is drawn again.
 */
import { Component, inject } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { RelativeTimePipe } from '#core/pipes/relative-time.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DealService } from '#deals/deal.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { cardData } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';

/** The latest won deals, with their brokers. */
@Component({
  selector: 'done-deals-card',
  imports: [CardEmptyComponent, HomeCardComponent, ProfileImageComponent, RelativeTimePipe, ValueFormatPipe],
  template: `
    @let dealsDone = data.value() ?? [];
    <home-card name="done_deal" [data]="data">
      @if (dealsDone.length) {
        <ul>
          @for (deal of dealsDone; track deal.db_id) {
            <li>
              <button type="button" class="entry" (click)="navigation.push('deal/details', { deal_id: deal.db_id! })">
                <profile-image [profileImageUrl]="deal.user?.image_url" [letterProfileImage]="deal.user?.name" />
                <span class="words">
                  <b>{{ deal.title }}</b>
                  <small>{{ deal.user?.name }}</small>
                </span>
                <span class="end">
                  <b>{{ deal.value | valueFormat: 'currency' }}</b>
                  <small>{{ deal.date_close | relativeTime: 'dd/MM/yy' }}</small>
                </span>
              </button>
            </li>
          }
        </ul>
      } @else {
        <card-empty icon="celebration" hint="done_deal_empty" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    .end b {
      color: var(--good);
    }
  `,
})
export class DoneDealsCardComponent {
  readonly #deals = inject(DealService);
  protected readonly navigation = inject(Navigation);
  /**
   * The request is handed over as a function, so cardData decides when to run it. Field
   * initialisers run from top to bottom, so this one has to stay below the injected deal service.
   */
  protected readonly data = cardData(() => this.#deals.getDealsDone());
}
