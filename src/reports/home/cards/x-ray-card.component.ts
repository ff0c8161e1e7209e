/*
 * Loads one performance report for the signed-in user and turns it into counters for the home
 * page. The report arrives through `data`, which the card's frame also watches to show loading and
 * failure; `figures` then derives the counters from it and from the chosen period. Picking another
 * period therefore recalculates from the loaded report without touching the loader. Without a
 * usable report the empty card takes the place of the list.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { CurrentUserService } from '#core/user/current-user.service';
import { ReportsService } from '../../reports.service';
import type { UserPerformanceReport } from '../../user-performance';
import { cardData, newDay } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { performanceIn } from './parts/card-figures';
import { ReportSegmentEnum } from '../../report-segment';
import { CountPipe } from './parts/count.pipe';
import { PeriodSegmentComponent } from './parts/period-segment.component';

/** The user's own figures and overdue work. */
@Component({
  selector: 'x-ray-card',
  imports: [CardEmptyComponent, CountPipe, HomeCardComponent, LocalizedDatePipe, PeriodSegmentComponent, TranslatePipe],
  template: `
    @let at = data.value()?.updated_at;
    <home-card
      name="x_ray"
      [data]="data"
      [note]="at ? ('figures_updated_at' | translate) + ' ' + (at | localizedDate: 'dd/MM/yy HH:mm') : ''"
    >
      <period-segment lead (periodSelected)="selectedSegmentState.set($event)" />
      @if (figures(); as figures) {
        <ul>
          @for (figure of figures; track figure.icon) {
            <li [class]="figure.count ? figure.tone : ''">
              <p class="words">
                <b>{{ figure.count | count }}</b>
                <small>{{ figure.label | translate }}</small>
              </p>
              <i class="icon" aria-hidden="true">{{ figure.icon }}</i>
            </li>
          }
        </ul>
      } @else {
        <card-empty icon="insights" hint="x_ray_empty" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    period-segment {
      margin: 0 16px 12px;
    }
    ul {
      display: grid;
      flex: 1;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 8px;
      padding: 0 16px 16px;
    }
    li {
      display: flex;
      align-items: center;
      padding-inline: 12px;
      border-radius: var(--corner);
      background: var(--ground);
      color: var(--brand);
    }
    b {
      font-size: 22px;
      font-weight: 650;
      line-height: 28px;
    }
    .icon {
      opacity: 0.6;
    }
    .good {
      background: var(--good-ground);
      color: var(--good);
    }
    .waiting {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    .danger {
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
})
export class XRayCardComponent {
  readonly #reports = inject(ReportsService);
  readonly #dates = inject(Dates);
  /**
   * Read once when the card is built, so this instance doesn't follow a later change of user.
   */
  readonly #uid = inject(CurrentUserService).user()?.uid ?? '';

  /**
   * An answer without a `general` part becomes null rather than undefined. The frame takes
   * undefined during loading as still waiting, whereas null counts as a finished answer and leads
   * to the empty card.
   */
  protected readonly data = cardData(
    () =>
      this.#reports
        .getUserPerformance(this.#uid)
        .pipe(map((report) => (report && 'general' in report ? (report as UserPerformanceReport) : null))),
    undefined,
    newDay(),
  );
  protected readonly selectedSegmentState = signal<ReportSegmentEnum>(ReportSegmentEnum.Month);
  protected readonly figures = computed(() => {
    const report = this.data.value();
    if (!report) return undefined;
    const done = performanceIn(report, this.selectedSegmentState(), this.#dates.today());
    // These three come straight from the report and don't pass through `performanceIn`, so they
    // stay the same whichever period is chosen.
    const { deals_stagnant, deals_without_task, timeline_late } = report.pendencies;
    // Zero keeps the singular key here: 0 and 1 give 'deal', 2 gives 'deals'. The plural is the
    // key plus an s, so translations are looked up under forms such as 'losts' and 'no_tasks'.
    const byCount = (count: number, key: 'deal' | 'win' | 'lost' | 'stagnant' | 'no_task') => ({
      count,
      label: count > 1 ? `${key}s` : key,
    });
    // Here only exactly 1 takes the first label, so 0 gives 'tasks_overdue', unlike in `byCount`.
    // Both keys are passed in full because adding an s doesn't fit keys such as
    // 'properties_captured'.
    const oneOr = (count: number, one: string, others: string) => ({ count, label: count === 1 ? one : others });
    // The template tracks rows by icon, so each icon must be unique in this list. A tone colours
    // its row only while the count isn't zero: 0 overdue tasks stay neutral, 3 take the danger
    // colours.
    return [
      { ...byCount(done.deals, 'deal'), icon: 'work_outline', tone: '' },
      { ...byCount(done.deals_win, 'win'), icon: 'thumb_up', tone: 'good' },
      { ...byCount(done.deals_lost, 'lost'), icon: 'thumb_down', tone: '' },
      { ...byCount(deals_stagnant, 'stagnant'), icon: 'hourglass_empty', tone: 'waiting' },
      { ...byCount(deals_without_task, 'no_task'), icon: 'event_busy', tone: 'waiting' },
      { ...oneOr(done.properties, 'property_captured', 'properties_captured'), icon: 'add_home', tone: '' },
      { ...oneOr(done.contacts, 'new_contact', 'new_contacts'), icon: 'person_add', tone: '' },
      { ...oneOr(timeline_late, 'task_overdue', 'tasks_overdue'), icon: 'alarm', tone: 'danger' },
    ];
  });
}
