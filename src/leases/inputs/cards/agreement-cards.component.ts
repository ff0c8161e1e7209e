/*
 * Arranges projected cards in one or two columns and adds a notice card to records that are old
 * enough to have had files attached directly. The notice only emits an event, so the host has to
 * do the switch to the activities.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { readInstant } from '#core/dates/instant';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { hasRoom } from '#widgets/details/has-room';

/** Until this day files were attached to the record itself. */
const FILES_MOVED = Date.UTC(2021, 6, 29);

/** The layout of the cards of a lease or contract. Cards marked `side` stand in the second column. */
@Component({
  selector: 'agreement-cards',
  imports: [DetailsCardComponent, TranslatePipe],
  template: `
    <div><ng-content /></div>
    <div>
      <ng-content select="[side]" />
      @if (hadFiles()) {
        <details-card [heading]="'attached_documents' | translate">
          <button type="button" class="text-link" (click)="goToActivities.emit()">
            {{ 'files_migrated' | translate }}
          </button>
        </details-card>
      }
    </div>
  `,
  styles: `
    :host,
    div {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-content: start;
      gap: 16px;
    }
    :host {
      padding: 20px 32px 32px;
    }
    :host(.wide) {
      grid-template-columns: minmax(0, 1fr) minmax(320px, 36%);
    }
    .text-link {
      margin: 8px 18px 16px;
      text-align: start;
    }
    /* The add button covers nothing at the end. */
    @media (max-width: 1023px) {
      :host {
        padding-block-end: 88px;
      }
    }
    @media (max-width: 719px) {
      :host,
      div {
        gap: 0;
      }
      :host {
        padding: 0 0 88px;
      }
    }
  `,
  host: { '[class.wide]': 'wide()' },
})
export class AgreementCardsComponent {
  readonly createdAt = input<string | null>();
  readonly goToActivities = output();

  /**
   * Sets the `wide` class, which opens the second column. That column takes 36% but at least
   * 320px: in 800px of content 36% would be 288px, so 320px applies.
   */
  protected readonly wide = hasRoom(860);
  /**
   * A missing date falls back to the limit itself, which isn't below the limit, so no notice
   * appears. A record created one millisecond before the limit gets it, one created exactly then
   * doesn't.
   */
  protected readonly hadFiles = computed(() => Number(readInstant(this.createdAt()) ?? FILES_MOVED) < FILES_MOVED);
}
