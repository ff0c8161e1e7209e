/*
 * Ranks users by deals won for a chosen kind and period. The two are combined into the parameters
 * with which cardData asks UsersService for a list, and positions are set on the whole list before
 * the card cuts it short. The kind isn't held here: a click emits it, and it takes effect once the
 * parent passes it back through segmentDealState. Accounts without properties get no kind buttons
 * and are ranked on the others kind. Users without a win keep their number but get no medal
 * colour.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Dates } from '#core/dates/dates.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { UsersService } from '#core/user/users.service';
import type { RankedUser } from '#deals/deal-board';
import { cardData, newDay } from '../card-data';
import { RankingDealStateEnum } from '../dashboard-items';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { rankingPeriod, setUserRankingPosition } from './parts/card-figures';
import { ReportSegmentEnum } from '../../report-segment';
import { HomeUserCardComponent } from './parts/home-user-card.component';
import { PeriodSegmentComponent } from './parts/period-segment.component';

/**
 * Rows shown before the list is expanded. The button appears only above this number, so five users
 * get no button and six do.
 */
const SHORT_LIST = 5;
/**
 * The interest signal uses the enum value as an index into this array, so each entry has to stand
 * at the position that equals its value. Reordering the rows alone would send the wrong word to
 * getUsersRanking. The entries are also compared by identity in choose.
 */
const INTERESTS = [
  { value: RankingDealStateEnum.Sales, label: 'sales', word: 'buy' },
  { value: RankingDealStateEnum.Leases, label: 'leases', word: 'rent' },
  { value: RankingDealStateEnum.Others, label: 'others', word: 'other' },
] as const;

/**
 * The users who have won the most deals of a kind. The kind is stored with the card; the period always starts with this
 * month.
 */
@Component({
  selector: 'ranking-card',
  imports: [
    CardEmptyComponent,
    HomeCardComponent,
    HomeUserCardComponent,
    PeriodSegmentComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  template: `
    <home-card name="ranking" [data]="data">
      <period-segment tool (periodSelected)="selectedSegmentState.set($event)" />
      @if (hasProperties(accountType())) {
        <div lead class="segments" role="group" [attr.aria-label]="'interest' | translate">
          @for (one of interests; track one.value) {
            <button type="button" [attr.aria-pressed]="one === interest()" (click)="choose(one)">
              {{ one.label | translate }}
            </button>
          }
        </div>
      }
      @if (usersRanking().length) {
        <ol>
          @for (user of shown(); track user.db_id) {
            <li class="entry">
              <span class="position" [class]="user.total ? 'place-' + user.position : ''">{{ user.position }}</span>
              <home-user-card
                class="words"
                [userId]="user.db_id"
                [name]="user.name"
                [picture]="user.image_url ?? null"
              />
              <span class="end">
                <b>{{ user.total }} {{ (user.total === 1 ? 'ranking_win' : 'ranking_wins') | translate }}</b>
                <small>{{ user.value | valueFormat: 'currency' }}</small>
              </span>
            </li>
          }
        </ol>
      } @else {
        <card-empty icon="emoji_events" message="message_empty_section" hint="ranking_empty" />
      }
      @if (usersRanking().length > shortList) {
        <button
          foot
          type="button"
          class="foot more show-all-users"
          [attr.aria-expanded]="showAllUsers()"
          (click)="showAllUsers.set(!showAllUsers())"
        >
          {{ (showAllUsers() ? 'see_less' : 'see_all') | translate }}
        </button>
      }
    </home-card>
  `,
  styleUrls: ['./cards.css', './parts/segments.css'],
  styles: `
    .segments {
      margin: 0 16px 6px;
    }
    li {
      position: relative;
      --entry: 54px;
    }
    li:hover {
      background: var(--field);
    }
    .position {
      flex: none;
      inline-size: 24px;
      border-radius: 50%;
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 700;
      line-height: 24px;
      text-align: center;
    }
    .place-1 {
      background: #f5d27a;
      color: #5c3d00;
    }
    .place-2 {
      background: #d8e0e7;
      color: var(--ink);
    }
    .place-3 {
      background: #efcdb4;
      color: #6b3515;
    }
  `,
})
export class RankingCardComponent {
  protected readonly hasProperties = hasProperties;
  readonly segmentDealState = input<RankingDealStateEnum>(RankingDealStateEnum.Sales);
  readonly accountType = input('');
  readonly setCurrentSegment = output<RankingDealStateEnum>();

  readonly #users = inject(UsersService);
  readonly #dates = inject(Dates);
  protected readonly interests = INTERESTS;
  protected readonly shortList = SHORT_LIST;
  /** Choosing the same period again reads the ranking again. */
  protected readonly selectedSegmentState = signal<ReportSegmentEnum>(ReportSegmentEnum.Month, { equal: () => false });
  protected readonly showAllUsers = signal(false);
  /**
   * Undefined when the given value has no entry in INTERESTS, which the return type makes callers
   * handle.
   */
  protected readonly interest = computed(
    (): (typeof INTERESTS)[number] | undefined =>
      INTERESTS[hasProperties(this.accountType()) ? this.segmentDealState() : RankingDealStateEnum.Others],
  );
  /**
   * Today is asked for inside the loader, so a load after midnight works out the period from the
   * new date rather than from the one on which the card was created.
   */
  protected readonly data = cardData(
    ({ word, period }) =>
      this.#users
        .getUsersRanking(word, ...rankingPeriod(period, this.#dates.today()))
        .pipe(map((list) => setUserRankingPosition(list as RankedUser[]))),
    () => {
      const period = this.selectedSegmentState();
      const word = this.interest()?.word;
      // Without a word there is nothing to ask for, so undefined is returned in place of the
      // parameters.
      return word && { word, period };
    },
    newDay(),
  );
  protected readonly usersRanking = computed(() => this.data.value() ?? []);
  /**
   * An undefined end makes slice keep the whole list. With eight users the collapsed card shows
   * the first five and the expanded one all eight.
   */
  protected readonly shown = computed(() => this.usersRanking().slice(0, this.showAllUsers() ? undefined : SHORT_LIST));

  protected choose(interest: (typeof INTERESTS)[number]): void {
    // Emitting the kind already in use leaves the input unchanged, so nothing would react to it;
    // the reload is what makes a second click refresh the figures.
    if (interest === this.interest()) this.data.reload();
    this.setCurrentSegment.emit(interest.value);
  }
}
