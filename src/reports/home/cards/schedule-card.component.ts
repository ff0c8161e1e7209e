/*
 * Embeds the schedule for the given user, starting at today's date, above a button to the full
 * calendar. Whenever backAtHome emits, the date is taken anew and the schedule is told to reload.
 * Until the user input is set there is no schedule, only the button.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScheduleComponent } from '#calendar/agenda/schedule.component';
import { Dates } from '#core/dates/dates.service';
import { toDate } from '#core/dates/day';
import { Navigation } from '#core/navigation/navigation.service';
import type { CurrentUser } from '#core/user/user-profile';
import { backAtHome } from '../card-data';
import { HomeCardComponent } from '../home-card.component';

/** The user's agenda from today on. It has its own loading shapes and failure message. */
@Component({
  selector: 'schedule-card',
  imports: [HomeCardComponent, ScheduleComponent, TranslatePipe],
  template: `
    <home-card name="schedule">
      @if (user(); as user) {
        <schedule
          [attr.aria-busy]="showLoading()"
          [userId]="user.uid"
          [showDate]="today()"
          [showHolidays]="true"
          (hideLoading)="showLoading.set(false)"
        />
      }
      <button foot type="button" class="foot" (click)="navigation.push('calendar')">
        {{ 'go_to_calendar' | translate }}
        <i class="icon" aria-hidden="true">arrow_forward</i>
      </button>
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    /* The agenda scrolls without end, so on touch screens swiping over it must scroll the page instead. */
    @media (pointer: coarse) {
      :host schedule ::ng-deep .scroller {
        overflow: hidden;
        overscroll-behavior: auto;
      }
    }
  `,
})
export class ScheduleCardComponent {
  readonly user = input<CurrentUser>();

  /**
   * Undefined as long as no user is set, because the template creates the schedule only for a
   * user; hence the ?. before reload.
   */
  private readonly agenda = viewChild(ScheduleComponent);
  protected readonly navigation = inject(Navigation);
  readonly #dates = inject(Dates);
  readonly #day = signal(this.#dates.today());
  /**
   * Converted in a computed, so the schedule gets the same value until the day changes.
   */
  protected readonly today = computed(() => toDate(this.#day()));
  protected readonly showLoading = signal(true);

  constructor() {
    backAtHome().subscribe(() => {
      this.#day.set(this.#dates.today());
      // When the day is still the same, the signal may have nothing new to pass on, so the reload
      // is asked for directly.
      this.agenda()?.reload(this.#day());
    });
  }
}
