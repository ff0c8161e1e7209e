/*
 * Shows where contacts and leads came from, as a proportional bar and a list. One report holds the
 * lists of the different periods, so choosing a period only picks another list and sends no new
 * request. The chosen period arrives as an event of the segment control, is kept in a signal, and
 * entries follows from it and the report. If the period is empty but the all-time list is not, the
 * card shows a different message from the one for no sources at all.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { DashboardService } from '../../dashboard.service';
import { cardData } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { getSegmentStateValue, ReportSegmentEnum } from '../../report-segment';
import { CountPipe } from './parts/count.pipe';
import { PeriodSegmentComponent } from './parts/period-segment.component';

/** The sources of the contacts and leads of a period. */
@Component({
  selector: 'media-source-card',
  imports: [CardEmptyComponent, CountPipe, HomeCardComponent, PeriodSegmentComponent, TranslatePipe],
  template: `
    <home-card name="media_source" [data]="data" [note]="'contacts_and_leads' | translate">
      <period-segment lead (periodSelected)="selectedSegmentState.set($event)" />
      @if (entries().length) {
        <div class="shares" aria-hidden="true">
          @for (entry of entries(); track entry.media_source) {
            <span [style.background]="entry.color" [style.flex-grow]="entry.count"></span>
          }
        </div>
        <ul>
          @for (entry of entries(); track entry.media_source) {
            <li class="entry">
              <span class="dot" [style.background]="entry.color"></span>
              <span class="words"
                ><span>{{ entry.media_source || ('no_media_source' | translate) }}</span></span
              >
              <span
                ><b>{{ entry.percentage | count }}%</b>&ngsp;<small>({{ entry.count | count }})</small></span
              >
            </li>
          }
        </ul>
      } @else if (data.value()?.general?.length) {
        <card-empty icon="campaign" message="message_empty_section" />
      } @else {
        <card-empty icon="campaign" hint="media_source_empty" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    period-segment {
      margin-inline: 16px;
    }
    .shares {
      display: flex;
      flex: none;
      gap: 2px;
      block-size: 20px;
      margin: 16px 16px 10px;
      overflow: hidden;
      border-radius: 6px;
    }
    .entry {
      font-size: 14px;
      --entry: 33px;
    }
    .dot {
      inline-size: 10px;
      block-size: 10px;
      border-radius: 50%;
    }
  `,
})
export class MediaSourceCardComponent {
  readonly #service = inject(DashboardService);
  protected readonly data = cardData(() => this.#service.getMediaSourceReport());
  /**
   * Must start with the same period as the segment control, which emits on a click but not at the
   * start. With another value here, the pressed button and the list would disagree until the first
   * click.
   */
  protected readonly selectedSegmentState = signal<ReportSegmentEnum>(ReportSegmentEnum.Month);
  /**
   * The period is translated to its key in the report. An unread report or an absent period gives
   * an empty list. In the bar, counts serve as flex-grow: 30 and 10 share the free width three to
   * one.
   */
  protected readonly entries = computed(
    () => this.data.value()?.[getSegmentStateValue(this.selectedSegmentState())] ?? [],
  );
}
