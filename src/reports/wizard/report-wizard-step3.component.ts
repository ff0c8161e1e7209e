import { Component, computed, inject, model, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { frequencies } from '#calendar/recurrence';
import { Dates } from '#core/dates/dates.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { MailSearchComponent } from '#mail/inputs/mail-search.component';
import type { RecipientChange } from '#mail/inputs/recipient';
import { InputTimePickerComponent } from '#widgets/dates/input-time-picker.component';
import { type Choice, ChoiceFieldComponent, choicesOf } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { Report, ReportSchedule } from '../report';

/** Suggests Mondays and first days of the month, at the start of a working day. */
const USUAL = { week_day: 1, day: 1, month: 1, hour: '08:00' };

const numbered = (names: readonly string[], first: number): Choice[] =>
  names.map((name, at) => ({ name: name.charAt(0).toUpperCase() + name.slice(1), reference: String(at + first) }));

/** The schedule of a report and its recipients. */
@Component({
  selector: 'report-wizard-step3',
  imports: [ChoiceFieldComponent, FormSectionComponent, InputTimePickerComponent, MailSearchComponent, TranslatePipe],
  template: `
    @let schedule = report().schedule;
    <form-section heading="report_schedule">
      <div class="row">
        <choice-field
          label="report_frequency"
          [options]="frequencies"
          [value]="schedule?.freq ?? ''"
          (valueChange)="setFrequency($event)"
        />
        @if (schedule) {
          @if (schedule.freq === 'weekly') {
            <choice-field
              label="report_week_day"
              [options]="weekDays()"
              [value]="'' + schedule.week_day"
              (valueChange)="change({ week_day: +$event })"
            />
          } @else if (schedule.freq !== 'daily') {
            <choice-field
              label="day"
              [options]="days"
              [value]="'' + schedule.day"
              (valueChange)="change({ day: +$event })"
            />
          }
          @if (schedule.freq === 'yearly') {
            <choice-field
              label="month"
              [options]="months()"
              [value]="'' + schedule.month"
              (valueChange)="change({ month: +$event })"
            />
          }
          <input-time-picker
            dateWithoutTimezone
            label="hour"
            [value]="'2000-01-01T' + schedule.hour + ':00'"
            (valueChange)="setSchedulingHour($event)"
          />
        }
      </div>
      <p>{{ hint() | translate }}</p>
    </form-section>
    @if (schedule) {
      <form-section heading="report_recipients">
        <mail-search
          type="to"
          [showAddresses]="true"
          [emails]="report().recipients"
          (emailInsert)="setRecipients($event)"
          (emailRemove)="setRecipients($event)"
        />
      </form-section>
    }
  `,
  styleUrl: './steps.css',
  styles: `
    mail-search {
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
    }
  `,
})
export class ReportWizardStep3Component {
  readonly report = model.required<Report>();

  readonly #dates = inject(Dates);
  readonly #user = inject(CurrentUserService).user;
  private readonly addresses = viewChild(MailSearchComponent);

  protected readonly frequencies = [
    { name: 'report_never_sent', reference: '' },
    ...choicesOf(frequencies, (freq) => `recurrent_${freq}`),
  ];
  protected readonly days = choicesOf(Array.from({ length: 31 }, (_, at) => String(at + 1)));
  protected readonly weekDays = computed(() => numbered(this.#dates.weekdayNames(), 0));
  protected readonly months = computed(() => numbered(this.#dates.monthNames(), 1));
  protected readonly hint = computed(() => {
    const { freq, day = 0 } = this.report().schedule ?? {};
    return (freq === 'monthly' || freq === 'yearly') && day > 28
      ? 'report_schedule_short_months'
      : 'report_schedule_hint';
  });

  /** Adds an address that is still in the field. Returns false if it is invalid. */
  takeTyped(): boolean {
    return this.addresses()?.takeTyped() ?? true;
  }

  /** The user who first schedules a report is suggested as its recipient. */
  protected setFrequency(reference: string): void {
    const freq = frequencies.find((one) => one === reference);
    const own = this.#user()?.profile.email;
    this.report.update((report) => ({
      ...report,
      schedule: freq ? { ...USUAL, ...report.schedule, freq } : null,
      recipients: freq && own && !report.schedule && !report.recipients.length ? [own] : report.recipients,
    }));
  }

  protected setSchedulingHour(time: string | null): void {
    if (time) this.change({ hour: time.slice(11, 16) });
  }

  protected setRecipients({ contacts }: RecipientChange): void {
    this.report.update((report) => ({ ...report, recipients: contacts.map(({ email }) => email) }));
  }

  protected change(changes: Partial<ReportSchedule>): void {
    this.report.update((report) => ({ ...report, schedule: report.schedule && { ...report.schedule, ...changes } }));
  }
}
