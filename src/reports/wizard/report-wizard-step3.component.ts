/*
 * Edits when a report is sent and to whom, directly in the two-way bound report. Choosing a
 * frequency creates, adapts or removes the schedule, and the field beside it opens a chain of
 * popovers for the day, month and hour. Each choice is merged into the schedule at once, and the
 * texts for time and hint are derived from it again. The parent must call takeTyped before it
 * reads the report for saving, since an address may still be in the input.
 */
import { Component, computed, inject, model, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { frequencies } from '#calendar/recurrence';
import { Dates } from '#core/dates/dates.service';
import { clockAt, instantOf } from '#core/dates/instant';
import { TranslateUtils } from '#core/language/translate-utils';
import { MasksService } from '#core/masks/masks.service';
import { Navigation } from '#core/navigation/navigation.service';
import { CurrentUserService } from '#core/user/current-user.service';
import { MailSearchComponent } from '#mail/inputs/mail-search.component';
import type { RecipientChange } from '#mail/inputs/recipient';
import { ClockPickerPopoverComponent } from '#widgets/dates/clock-picker-popover.component';
import { type Choice, ChoiceFieldComponent, choicesOf } from '#widgets/forms/choice-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { Report, ReportSchedule } from '../report';

/** Suggests Mondays and first days of the month, at the start of a working day. */
const USUAL = { week_day: 1, day: 1, month: 1, hour: '08:00' };

/**
 * Turns names into choices whose reference is the position plus an offset, as text. With an offset
 * of 1 the third name gets "3", with 0 it gets "2".
 */
const numbered = (names: readonly string[], first: number): Choice[] =>
  names.map((name, at) => ({ name: name.charAt(0).toUpperCase() + name.slice(1), reference: String(at + first) }));

/** The schedule of a report and its recipients. */
@Component({
  selector: 'report-wizard-step3',
  imports: [ChoiceFieldComponent, FormSectionComponent, MailSearchComponent, PickFieldComponent, TranslatePipe],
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
          <pick-field [label]="'report_sending' | translate" [value]="time()" (pick)="showOptions($event, schedule)" />
        }
      </div>
      <p>{{ hint() | translate }}</p>
    </form-section>
    <form-section heading="report_recipients">
      <mail-search
        type="to"
        [showAddresses]="true"
        [emails]="report().recipients"
        (emailInsert)="setRecipients($event)"
        (emailRemove)="setRecipients($event)"
      />
    </form-section>
  `,
  styleUrl: './steps.css',
  styles: `
    .row {
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 220px), 1fr));
    }
    mail-search {
      border-radius: var(--corner) var(--corner) 0 0;
      background: var(--field);
    }
  `,
})
export class ReportWizardStep3Component {
  readonly report = model.required<Report>();

  readonly #dates = inject(Dates);
  readonly #masks = inject(MasksService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  readonly #user = inject(CurrentUserService).user;
  private readonly addresses = viewChild(MailSearchComponent);

  /**
   * The first choice stands for a report that isn't sent: setFrequency finds no frequency for it
   * and sets the schedule to null.
   */
  protected readonly frequencies = [
    { name: 'report_never_sent', reference: '' },
    ...choicesOf(frequencies, (freq) => `recurrent_${freq}`),
  ];
  readonly #days = choicesOf(Array.from({ length: 31 }, (_, at) => String(at + 1)));
  /**
   * Counted from 0, so that a stored week_day is also the index into this list, as the time text
   * uses it.
   */
  readonly #weekDays = computed(() => numbered(this.#dates.weekdayNames(), 0));
  /**
   * Counted from 1, which is why the time text subtracts 1 before it looks up a name.
   */
  readonly #months = computed(() => numbered(this.#dates.monthNames(), 1));
  /** "Segunda-feira, 08:00", "Dia 5, 08:00" or "Dia 5, Janeiro, 08:00". */
  protected readonly time = computed(() => {
    const { freq, week_day = 0, day, month = 1, hour } = this.report().schedule ?? {};
    // Parts that don't apply are spread as empty lists, so the join leaves no stray commas. The
    // date is only a carrier for the hour and never appears in the text.
    return [
      ...(freq === 'weekly' ? [this.#weekDays()[week_day]!.name] : []),
      ...(freq === 'monthly' || freq === 'yearly' ? [`${this.#texts.getTranslation('day')} ${day}`] : []),
      ...(freq === 'yearly' ? [this.#months()[month - 1]!.name] : []),
      this.#dates.format(
        instantOf('2000-01-01', hour ?? USUAL.hour, this.#dates.style().timeZone),
        this.#masks.hasHalfDays() ? 'hh:mm a' : 'HH:mm',
      ),
    ].join(', ');
  });
  protected readonly hint = computed(() => {
    const { freq, day = 0 } = this.report().schedule ?? {};
    // Every month has at least 28 days. Day 28 therefore keeps the usual hint, while day 29
    // already brings the one about short months.
    return (freq === 'monthly' || freq === 'yearly') && day > 28
      ? 'report_schedule_short_months'
      : 'report_schedule_hint';
  });

  /** Adds an address that is still in the field. Returns false if it is invalid. */
  takeTyped(): boolean {
    // As long as the address field isn't rendered, there is nothing to take, and this must not
    // hold up saving.
    return this.addresses()?.takeTyped() ?? true;
  }

  /** The user who first schedules a report is suggested as its recipient. */
  protected setFrequency(reference: string): void {
    // Looking the text up in the list also narrows its type to a known frequency.
    const freq = frequencies.find((one) => one === reference);
    const own = this.#user()?.profile.email;
    // The order of the spreads matters: stored values override the suggestions, and the new
    // frequency overrides both. Going from weekly at 10:00 to monthly thus keeps 10:00. Removing
    // the schedule drops these values, so the next one starts from the suggestions again.
    // Recipients that are already there are never replaced.
    this.report.update((report) => ({
      ...report,
      schedule: freq ? { ...USUAL, ...report.schedule, freq } : null,
      recipients: freq && own && !report.schedule && !report.recipients.length ? [own] : report.recipients,
    }));
  }

  /** Offers the day, for yearly reports also the month, and then the hour. */
  protected async showOptions(element: Element, { freq, hour }: ReportSchedule): Promise<void> {
    // Each popover must be answered before the next one opens. Dismissing one ends the chain, but
    // earlier answers stay, because they have already been written to the schedule. Frequencies
    // without a day go straight to the clock.
    if (freq === 'weekly' && !(await this.#choose(element, 'week_day', this.#weekDays()))) return;
    if ((freq === 'monthly' || freq === 'yearly') && !(await this.#choose(element, 'day', this.#days))) return;
    if (freq === 'yearly' && !(await this.#choose(element, 'month', this.#months()))) return;
    const params = { date: instantOf('2000-01-01', hour), is24HoursView: !this.#masks.hasHalfDays() };
    const style = 'timepicker-popover';
    const date = await this.#navigation.openPopover(ClockPickerPopoverComponent, params, { element, style });
    // Keeps the first five characters, the same form as "08:00" in the suggestions.
    if (date) this.#change({ hour: clockAt(date).time.slice(0, 5) });
  }

  async #choose(element: Element, name: 'week_day' | 'day' | 'month', items: readonly Choice[]): Promise<boolean> {
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element });
    if (item) this.#change({ [name]: Number(item.reference) });
    // Tests the item and not its number, since the first weekday has the number 0 and would
    // otherwise count as dismissed.
    return !!item;
  }

  /**
   * Serves both inserting and removing: the event's contacts replace the whole list of recipients.
   */
  protected setRecipients({ contacts }: RecipientChange): void {
    this.report.update((report) => ({ ...report, recipients: contacts.map(({ email }) => email) }));
  }

  /**
   * Merges changes into an existing schedule. Without one it stays null, so a late answer from a
   * popover can't create an incomplete schedule.
   */
  #change(changes: Partial<ReportSchedule>): void {
    this.report.update((report) => ({ ...report, schedule: report.schedule && { ...report.schedule, ...changes } }));
  }
}
