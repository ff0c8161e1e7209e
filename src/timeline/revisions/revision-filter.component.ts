/*
 * Shows the fields for record type, code, period, action and user, and writes each change into the
 * two-way `filter` model. The displayed values are computed from the same model, so the component
 * keeps no draft of its own. Changes go through `set()`, which merges them into a new filter
 * object that the parent receives.
 */
import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { hasProperties } from '#core/agency/has-properties';
import { type Day, toDate, toDay } from '#core/dates/day';
import { getAccountType } from '#core/user/current-agency';
import { byName } from '#core/user/users.service';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { mentionUsers } from '../notes/mention-users';
import { type RegisterType, registerTypes, revisionActions, type RevisionFilter } from '../revision';

/**
 * Left out of the choice for accounts without properties.
 */
const REAL_ESTATE_ONLY: readonly RegisterType[] = ['property', 'lease', 'site_content'];

/**
 * An empty `accountType` falls back to `getAccountType()`. The revisions page also calls this to
 * pick a type to start with that the filter really offers.
 */
export const offeredTypes = (accountType: string): RegisterType[] =>
  registerTypes.filter((type) => hasProperties(accountType || getAccountType()) || !REAL_ESTATE_ONLY.includes(type));

/** The filter of the revisions. Each change applies at once. */
@Component({
  selector: 'revision-filter',
  imports: [DayFieldComponent, InputFieldComponent, SelectFieldComponent, TranslatePipe],
  template: `
    @let chosen = filter();
    <select-field
      [label]="'revision_type' | translate"
      [items]="types()"
      [value]="'revision_type_' + chosen.register_type"
      (chosen)="set({ register_type: $event.value })"
    />
    <input-field
      [label]="'code' | translate"
      [value]="chosen.code"
      (valueChange)="set({ code: ($event ?? '').toString() })"
    />
    <day-field [label]="'start_date' | translate" [value]="start()" (valueChange)="setPeriodStart($event)" />
    <day-field [label]="'end_date' | translate" [value]="end()" (valueChange)="setPeriodEnd($event)" />
    <select-field
      [label]="'revision_action' | translate"
      [items]="actions"
      [value]="'revision_' + (chosen.action || 'all')"
      (chosen)="set({ action: $event.value })"
    />
    <select-field
      [label]="'user' | translate"
      [items]="userList()"
      [value]="userName()"
      (chosen)="set({ user_id: $event.uid })"
    />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(160px, 1fr));
      gap: 12px;
      padding: 16px;
      border-block-end: 1px solid var(--line);
      background: var(--card);
    }
  `,
})
export class RevisionFilterComponent {
  readonly filter = model.required<RevisionFilter>();
  readonly accountType = input('');

  readonly #users = mentionUsers();
  protected readonly start = computed(() => toDay(this.filter().start_at));
  protected readonly end = computed(() => toDay(this.filter().end_at));
  /**
   * "all" isn't a revision action but the choice that switches this condition off. The template
   * shows an empty action as "all" too.
   */
  protected readonly actions = (['all', ...revisionActions] as const).map((value) => ({
    value,
    name: `revision_${value}`,
  }));
  /**
   * The template builds the selected value with the same prefix, so "deal" matches the item named
   * "revision_type_deal".
   */
  protected readonly types = computed(() =>
    offeredTypes(this.accountType()).map((value) => ({ value, name: `revision_type_${value}` })),
  );
  /**
   * The entry with the empty uid stands for all users, just as an empty `user_id` does in the
   * filter.
   */
  protected readonly userList = computed(() => [
    { uid: '', name: 'all' },
    ...byName(this.#users()).map(({ uid, fullname }) => ({ uid, name: fullname })),
  ]);
  /**
   * The select field is given a name, not a uid, so the name is looked up here. It is null while
   * the list has no user with the chosen uid.
   */
  protected readonly userName = computed(
    () => this.userList().find(({ uid }) => uid === this.filter().user_id)?.name ?? null,
  );

  protected set(changes: Partial<RevisionFilter>): void {
    // Copies instead of changing the object in place, because a signal doesn't notify its readers
    // if it gets the same object again. With `{ code: '12' }`, the period and the other fields
    // stay as they were.
    this.filter.update((filter) => ({ ...filter, ...changes }));
  }

  protected setPeriodStart(day: Day | null): void {
    // A cleared field sends null. The former date then stays, since the filter needs a date at
    // both ends.
    if (day) this.set({ start_at: toDate(day) });
  }

  protected setPeriodEnd(day: Day | null): void {
    if (day) this.set({ end_at: toDate(day) });
  }
}
