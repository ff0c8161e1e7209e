/*
 * Builds a table with a row per user and a column per counted figure. One load brings the reports
 * for the team, and changing the period only recomputes the rows from them through performanceIn,
 * with no new request. The head and the cells loop over the same list of figures, which keeps the
 * columns aligned. The time in the note comes from the first report as the service delivered it,
 * not from the first row after sorting. A zero gets the quiet colour in place of the one for its
 * figure.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { Dates } from '#core/dates/dates.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { DashboardService } from '../../dashboard.service';
import { type CountedFigure, countedFigures } from '../../user-performance';
import { cardData, newDay } from '../card-data';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { performanceIn } from './parts/card-figures';
import { ReportSegmentEnum } from '../../report-segment';
import { CountPipe } from './parts/count.pipe';
import { HomeUserCardComponent } from './parts/home-user-card.component';
import { PeriodSegmentComponent } from './parts/period-segment.component';

/**
 * Translation keys for the column heads; two of them differ from the name of their figure. The
 * Record type makes the compiler demand an entry when CountedFigure grows, so a new column can't
 * come without a head.
 */
const HEADS: Record<CountedFigure, string> = {
  deals: 'deals',
  deals_win: 'wins',
  deals_lost: 'losts',
  properties: 'properties',
  contacts: 'contacts',
};

/** The figures of all users side by side, the most successful first. */
@Component({
  selector: 'team-card',
  imports: [
    CardEmptyComponent,
    CountPipe,
    HomeCardComponent,
    HomeUserCardComponent,
    LocalizedDatePipe,
    PeriodSegmentComponent,
    ProfileImageComponent,
    TranslatePipe,
  ],
  template: `
    @let at = data.value()?.[0]?.updated_at;
    <home-card
      name="team"
      [data]="data"
      [note]="at ? ('figures_updated_at' | translate) + ' ' + (at | localizedDate: 'dd/MM/yy HH:mm') : ''"
    >
      <period-segment lead (periodSelected)="period.set($event)" />
      @if (userPerformances().length) {
        <div class="table">
          <table>
            <thead>
              <tr>
                <th scope="col">{{ 'users' | translate }}</th>
                <th></th>
                @for (figure of performanceOrderItems(); track figure) {
                  <th scope="col">{{ heads[figure] | translate }}</th>
                }
              </tr>
            </thead>
            <tbody>
              @for (row of userPerformances(); track row.user.db_id) {
                <tr>
                  <td class="picture">
                    <profile-image
                      classCss="image-contact"
                      [profileImageUrl]="row.user.profile_image_url"
                      [letterProfileImage]="row.user.name"
                    />
                  </td>
                  <th scope="row"><home-user-card [userId]="row.user.db_id" [name]="row.user.name" /></th>
                  @for (figure of performanceOrderItems(); track figure) {
                    <td [class]="row[figure] ? figure : 'none'">{{ row[figure] | count }}</td>
                  }
                </tr>
              }
            </tbody>
          </table>
        </div>
      } @else {
        <card-empty icon="groups" />
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    period-segment {
      margin: 0 16px 4px;
    }
    .table {
      container: team / inline-size;
      overflow: auto;
      scrollbar-width: thin;
    }
    table {
      inline-size: 100%;
      border-collapse: collapse;
      font-size: 13px;
      text-align: center;
      --size: 26px;
    }
    thead th {
      position: sticky;
      z-index: 1;
      inset-block-start: 0;
      padding: 6px 3px;
      background: var(--card);
      color: var(--ink-quiet);
      font-size: 11px;
      font-weight: 500;
    }
    tbody tr {
      position: relative;
      block-size: 44px;
      border-block-start: 1px solid var(--line);
    }
    tbody tr:hover {
      background: var(--field);
    }
    tr > :first-child {
      padding-inline-start: 16px;
      text-align: start;
    }
    /* The heading of the pictures reaches over the names. */
    thead th:first-child {
      z-index: 2;
      max-inline-size: 0;
      white-space: nowrap;
    }
    tbody th {
      inline-size: 100%;
      min-inline-size: 88px;
      max-inline-size: 0;
      padding-inline-start: 8px;
      text-align: start;
    }
    tr > :last-child {
      padding-inline-end: 10px;
    }
    .deals_win {
      color: var(--good);
      font-weight: 650;
    }
    .none {
      color: var(--ink-quiet);
    }
    @container team (width < 400px) {
      table {
        --size: 22px;
      }
      tr > :first-child {
        padding-inline-start: 8px;
      }
      tbody th {
        min-inline-size: 70px;
        padding-inline-start: 6px;
      }
    }
  `,
})
export class TeamCardComponent {
  readonly accountType = input('');

  readonly #service = inject(DashboardService);
  readonly #dates = inject(Dates);
  protected readonly data = cardData(() => this.#service.getTeamPerformance(), undefined, newDay());
  /**
   * Unlike the signal in the ranking card, this one keeps the default equality, so choosing the
   * current period again changes nothing.
   */
  protected readonly period = signal<ReportSegmentEnum>(ReportSegmentEnum.Month);
  protected readonly heads = HEADS;
  /**
   * The properties column is left out for accounts that have none; the other figures keep the
   * order of countedFigures. The names double as keys into a row and as CSS classes, such as
   * deals_win for the green wins.
   */
  protected readonly performanceOrderItems = computed(() =>
    countedFigures.filter((figure) => figure !== 'properties' || hasProperties(this.accountType())),
  );
  protected readonly userPerformances = computed(() => {
    // Read once per pass, so that all rows are worked out for the same day.
    const today = this.#dates.today();
    // The map makes a new array, so sorting in place leaves the loaded list in its own order. More
    // wins come first, then more deals, then the name: of two users with 3 wins each, the one with
    // 9 deals stands above the one with 5, and with equal deals localeCompare decides.
    return (this.data.value() ?? [])
      .map((report) => ({ user: report.user, ...performanceIn(report, this.period(), today) }))
      .sort((a, b) => b.deals_win - a.deals_win || b.deals - a.deals || a.user.name.localeCompare(b.user.name));
  });
}
