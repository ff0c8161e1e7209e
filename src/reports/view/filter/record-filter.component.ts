/*
 * Shows the filters of a report on records and turns the user's input into partial changes. It
 * keeps no choices of its own: the fields show what the choices input holds, and a pick goes out
 * through the changed output, to come back through that input once the parent has merged it. The
 * lists offered depend on the source, on the pipeline groups passed in and on whether the report
 * is shared.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { Navigation } from '#core/navigation/navigation.service';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { UsersService } from '#core/user/users.service';
import type { PipelineGroup } from '#deals/pipelines/pipeline';
import { type Choice, ChoiceFieldComponent, choicesOf } from '#widgets/forms/choice-field.component';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { UsersSelectComponent } from '#widgets/users/users-select.component';
import { offered } from '../../offered';
import type { ReportField } from '../../report';
import { periodKeys } from '../../report-filter';
import { fieldKey } from '../../report-keys';
import { orderFields } from '../../report-order';
import { periodByCondition, periodKeyOf, periodTitle } from '../../report-period';
import { hasPipelines, type ReportBasis, type ReportChoices } from '../report-question';

/**
 * The reference is the word itself, not an empty string as in the money filters, because the
 * pipeline group of a deal report starts as "all".
 */
const ALL: Choice = { name: 'all', reference: 'all' };
/**
 * References are strings, so a db_id of 7 becomes "7", the form in which pipelineGroupId is kept
 * and compared.
 */
const asChoice = ({ name, db_id }: { name: string; db_id: number | null }): Choice => ({
  name,
  reference: String(db_id),
});

/** The filters of a report on deals, properties, contacts or activities. */
@Component({
  selector: 'record-filter',
  imports: [ChoiceFieldComponent, DayFieldComponent, PickFieldComponent, TranslatePipe],
  template: `
    @let now = choices();
    <choice-field
      otherwise="choose_period"
      [label]="filterTitle()"
      [options]="periods"
      [value]="periodOption()"
      (valueChange)="setPeriodByCondition($event)"
    />
    <div class="days" (focusin)="changed.emit({ byHand: true })">
      <day-field label="start_date" format="mediumDate" [date]="now.period[0]" (picked)="setPeriodStart($event)" />
      <span>{{ 'à' | translate }}</span>
      <day-field label="end_date" format="mediumDate" [date]="now.period[1]" (picked)="setPeriodEnd($event)" />
    </div>
    @if (withPipelines()) {
      <choice-field
        label="sales_pipeline"
        otherwise="all"
        [options]="groups()"
        [value]="now.pipelineGroupId"
        (valueChange)="changed.emit({ pipelineGroupId: $event, pipelineId: '' })"
      />
      <choice-field
        label="deal_stage"
        otherwise="all"
        [options]="stages()"
        [value]="now.pipelineId"
        (valueChange)="changed.emit({ pipelineId: $event })"
      />
    }
    @if (!shared()) {
      <pick-field
        [label]="'responsible' | translate"
        [value]="now.reportUser?.name ?? ('all' | translate)"
        (pick)="selectUser($event)"
        [clearable]="!!now.reportUser"
        (cleared)="changed.emit({ reportUser: undefined })"
      />
    }
    <choice-field
      label="order_by"
      [options]="orderByFields()"
      [value]="now.reportOrderBy"
      (valueChange)="changed.emit({ reportOrderBy: $event })"
    />
  `,
  styles: `
    :host {
      display: contents;
    }
    .days {
      display: grid;
      gap: 2px;
    }
    .days span {
      justify-self: center;
    }
  `,
})
export class RecordFilterComponent {
  readonly basis = input.required<ReportBasis>();
  readonly fields = input.required<readonly ReportField[]>();
  readonly choices = input.required<ReportChoices>();
  readonly pipelineGroups = input.required<readonly PipelineGroup[]>();
  readonly shared = input(false);
  /**
   * Carries just the choices that change, so the receiver must merge them into the rest. Picking a
   * pipeline group also empties pipelineId, because the chosen stage belonged to the former group.
   */
  readonly changed = output<Partial<ReportChoices>>();

  readonly #navigation = inject(Navigation);
  readonly #dates = inject(Dates);
  readonly #userService = inject(UsersService);
  /**
   * Read once, at creation. A public link works without sign-in, so there may be no user despite
   * the assertion; the profile is read just in the loader of colleagues, which belongs to reports
   * that aren't shared.
   */
  readonly #me = inject(CurrentUserService).user()!;

  protected readonly periods = choicesOf(periodKeys);
  protected readonly filterTitle = computed(() => periodTitle(this.basis().filters));
  /**
   * Days set by hand give an empty option even if they happen to match a named period. Otherwise
   * the name is worked out from the days and today's date, and stays empty if none fits.
   */
  protected readonly periodOption = computed(() => {
    const { period, byHand } = this.choices();
    return (!byHand && periodKeyOf(period, this.#dates.today())) || '';
  });
  protected readonly withPipelines = computed(() => !this.shared() && hasPipelines(this.basis().source));
  readonly #users = offered(
    () => !this.shared(),
    () => this.#userService.getColleagues(getCurrentDatabase(this.#me.profile)),
  );
  /**
   * A group is left out just when has_permission is false; a missing flag keeps it. Without groups
   * the list is empty instead of holding a lone "all".
   */
  protected readonly groups = computed(() => {
    const groups = this.pipelineGroups().filter(({ has_permission }) => has_permission !== false);
    return groups.length ? [ALL, ...groups.map(asChoice)] : [];
  });
  /**
   * With "all" or nothing chosen no group matches, so "all" is the one stage on offer. With "7"
   * the pipelines of the group whose db_id is 7 follow it.
   */
  protected readonly stages = computed(() => {
    const group = this.pipelineGroups().find(({ db_id }) => String(db_id) === this.choices().pipelineGroupId);
    return this.groups().length ? [ALL, ...(group?.pipelines ?? []).map(asChoice)] : [];
  });
  /**
   * The first choice has an empty reference, the value reportOrderBy starts with, and so stands
   * for the order saved in the report.
   */
  protected readonly orderByFields = computed(() => {
    const { source } = this.basis();
    const names = orderFields(source, this.fields());
    return [{ name: 'report_order_saved', reference: '' }, ...choicesOf(names, (name) => fieldKey(source, name))];
  });

  protected setPeriodByCondition(key: string): void {
    // Setting byHand to false lets periodOption show the name again after the day fields were
    // used. The key must be one of the offered periods, since the result is asserted to exist.
    this.changed.emit({ period: periodByCondition(key, this.#dates.today())!, byHand: false });
  }

  /** If the new start is after the end, the end moves with it. */
  protected setPeriodStart(day: Day | null): void {
    // For a period from 2026-03-01 to 2026-03-31, picking 2026-04-05 gives 2026-04-05 for both
    // ends. An emptied field changes nothing. byHand isn't set here, because focusing the day
    // fields has already sent it.
    const [, last] = this.choices().period;
    if (day) this.changed.emit({ period: [day, day > last ? day : last] });
  }

  /**
   * Mirrors setPeriodStart: an end before the start pulls the start back to the same day, so the
   * period can't run backwards.
   */
  protected setPeriodEnd(day: Day | null): void {
    const [first] = this.choices().period;
    if (day) this.changed.emit({ period: [day < first ? day : first, day] });
  }

  /**
   * Closing the popover without a pick, or picking someone who isn't in the list, emits nothing
   * and leaves the former user in place. The pick is looked up by db_id to get the uid, which
   * requests use, and the name to show. Going back to all users happens through the field's
   * cleared event.
   */
  protected async selectUser(element: Element): Promise<void> {
    const users = this.#users();
    const [picked] =
      (await this.#navigation.openPopover(UsersSelectComponent, { users }, { element, style: 'users-popover' })) ?? [];
    const user = users.find(({ db_id }) => db_id === picked?.db_id);
    if (user) this.changed.emit({ reportUser: { uid: user.uid, name: user.fullname } });
  }
}
