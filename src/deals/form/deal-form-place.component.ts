/*
 * Edits where a deal stands in its pipeline, who is responsible for it, and, once it is closed,
 * the closing day and the reason for a loss. Edits go through change(), which puts a new copy into
 * the deal model shared with the form. Choosing a group is the exception: it is emitted, and the
 * form moves the deal. The form's validation also reads refusesDate, so a typed day that can't be
 * chosen blocks saving although the deal itself is unchanged. Choosing a user can lead to a
 * permission check, a question and a second change.
 */
import { Component, computed, inject, input, model, output, signal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import type { Day } from '#core/dates/day';
import { instantOf, readClock } from '#core/dates/instant';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { CheckPermissionsService } from '#core/requests/check-permissions.service';
import { RequestError } from '#core/requests/request-error';
import { getCurrentDatabase } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { byName, type UserEntry, UsersService } from '#core/user/users.service';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { Deal } from '../deal';
import { isInProgress } from '../inputs/deal-card';
import { DealLostReasonService } from '../pipelines/deal-lost-reason.service';
import { groupTitle, type PipelineGroup } from '../pipelines/pipeline';
import { DayFieldComponent } from '#widgets/dates/day-field.component';

/** The deal's group, stage and responsible user, and when and why it was closed. */
@Component({
  selector: 'deal-form-place',
  imports: [DayFieldComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <select-field
      required
      [label]="'pipeline_group' | translate"
      [items]="pipelineGroupPopoverItems()"
      [value]="pipelineGroupName()"
      (chosen)="groupChosen.emit($event.group)"
    />
    <select-field
      [label]="(group()?.pipeline_type === 'cards' ? 'card_current_stage' : 'deal_current_stage') | translate"
      [disabled]="!group()"
      [items]="group()?.pipelines ?? []"
      [value]="deal().stage_name"
      (chosen)="change({ stage: $event.db_id, stage_name: $event.name })"
    />
    <select-field
      [label]="'responsible' | translate"
      [items]="userList()"
      [value]="deal().user?.name ?? null"
      (chosen)="setUser($event.user)"
    />
    @if (!isInProgress(deal())) {
      <day-field
        format="mediumDate"
        [label]="(deal().status === 'win' ? 'deal_win' : 'deal_lost') | translate"
        [minDate]="dayOf(deal().created_at) ?? undefined"
        [maxDate]="today"
        [date]="dayOf(deal().date_close)"
        (valueChange)="refusesDate.set(!!$event)"
        (picked)="setDateClose($event)"
      />
    }
    @if (isLost()) {
      <select-field
        [label]="'lost_reason' | translate"
        [items]="reasons.hasValue() ? reasons.value().deals_lost_reasons : []"
        [value]="deal().lost_reason"
        (chosen)="change({ lost_reason: $event.name })"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(100%, 220px), 1fr));
      gap: 12px;
    }
  `,
})
export class DealFormPlaceComponent {
  readonly deal = model.required<Deal>();
  readonly pipelineGroups = input.required<readonly PipelineGroup[]>();
  readonly group = input<PipelineGroup>();
  /**
   * Emitted instead of written here, because moving a deal also has to settle its stage. The form
   * does both with inGroup.
   */
  readonly groupChosen = output<PipelineGroup>();
  /** Whether the typed closing date can't be chosen. The field then shows an error, and the deal keeps its date. */
  readonly refusesDate = signal(false);

  readonly #dates = inject(Dates);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #users = inject(UsersService);
  readonly #reasons = inject(DealLostReasonService);
  readonly #permissions = inject(CheckPermissionsService);
  /**
   * Read once, while the component is created. A user must be signed in by then, or reading the
   * profile throws.
   */
  readonly #database = getCurrentDatabase(inject(CurrentUserService).user()!.profile);
  readonly #everybody = rxResource({ stream: () => this.#users.getProfileByDatabase(this.#database) });

  protected readonly isInProgress = isInProgress;
  protected readonly today = this.#dates.today();
  protected readonly pipelineGroupName = computed(() => (this.group() ? groupTitle(this.group()!) : null));
  /**
   * Every item carries its group, so a choice hands back the whole object and needs no lookup by
   * title, which two groups could share.
   */
  protected readonly pipelineGroupPopoverItems = computed(() =>
    this.pipelineGroups().map((group) => ({ name: groupTitle(group), group })),
  );
  /**
   * hasValue() comes first because reading value() of a failed resource throws. Until the users
   * are loaded the list is empty, but the field still shows the responsible user, whose name comes
   * from the deal.
   */
  protected readonly userList = computed(() =>
    byName(this.#everybody.hasValue() ? this.#everybody.value() : [])
      .filter(({ active }) => active)
      .map((user) => ({ name: user.fullname, user })),
  );
  protected readonly isLost = computed(() => this.deal().status === 'lost');
  protected readonly reasons = rxResource({ stream: () => this.#reasons.getDealLostReasons('true') });

  /**
   * Replaces the deal instead of changing it in place. The form compares its copy with the
   * unedited deal, and both start as the same object.
   */
  protected change(changes: Partial<Deal>): void {
    this.deal.update((deal) => ({ ...deal, ...changes }));
  }

  /**
   * The day depends on the time zone: 2026-03-10T01:00Z is still 9 March in America/Sao_Paulo.
   * Null if the date can't be read as a clock time.
   */
  protected dayOf(date: string | null): Day | null {
    return readClock(date, this.#dates.style().timeZone)?.day ?? null;
  }

  /** Keeps the closing date between the creation and now. The field calls this only for days that can be chosen. */
  protected setDateClose(day: Day | null): void {
    this.refusesDate.set(false);
    // An emptied field leaves the deal's closing date as it was.
    if (!day) return;
    const noon = instantOf(day, '12:00', this.#dates.style().timeZone).getTime();
    // A creation date that is absent or unreadable becomes 0, which sets no lower limit in
    // practice.
    const made = Date.parse(this.deal().created_at ?? '') || 0;
    // Noon is only the starting point. For a deal created at 15:00 and closed the same day, noon
    // is too early and 15:00 is taken; for one closed today at 9:00, noon is still ahead and the
    // present moment is taken. The upper limit is applied last, so it wins if the two conflict.
    this.change({ date_close: new Date(Math.min(Math.max(noon, made), Date.now())).toISOString() });
  }

  protected async setUser({ uid, fullname: name, profile_image_url: image_url, admin }: UserEntry): Promise<void> {
    const user = { db_id: uid, name, image_url };
    // Set before the check, so the choice shows at once and stays whatever the check or the
    // question brings.
    this.change({ user });
    const { contact } = this.deal();
    if (admin || !contact) return;
    const asked = { user_id: uid, contact_id: contact.db_id, contact_type: contact.contact_type };
    // An error with a status counts as no access and leads to the question. An error without one
    // counts as access, so the user isn't asked because of a request that got no answer.
    const sees = await this.#dialogs
      .during(firstValueFrom(this.#permissions.registerCheckPermissions(asked, 'contact')))
      .catch((error: unknown) => !RequestError.from(error).status);
    if (!sees && (await this.#askForContact(name, contact.name)))
      this.change({ user: { ...user, contact_manager: uid } });
  }

  /**
   * Builds one sentence from four translated pieces with both names between them. The last two
   * pieces are joined without a space.
   */
  #askForContact(user: string, contact: string): Promise<boolean> {
    const text = (end: '' | '_one' | '_two' | '_third'): string =>
      this.#texts.getTranslation(`change_user_alert_sub${end}`);
    const message = `${text('')} ${user}, ${text('_one')} ${contact}, ${text('_two')}${text('_third')}`;
    return this.#dialogs.confirm({ title: 'change_user_alert_title', message });
  }
}
