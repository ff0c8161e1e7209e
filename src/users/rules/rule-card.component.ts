/*
 * Draws one foldable card of rules and writes changes back through a two-way model shared with the
 * other cards. The card's resource selects an area of the rules, and each row's kind decides
 * whether it is a switch, a popover of levels or a dialog of transaction types. These inputs end
 * in change(), which puts a new rules object into the model, so locks, visible rows and texts are
 * computed again from one source.
 */
import { Component, computed, inject, input, model, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { transactionTypes } from '#core/user/user-rules';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import {
  type FilledRules,
  getResourceName,
  getRuleLevelTranslateKey,
  offeredLevels,
  propertyLocks,
  transactionTypeKeys,
  withRule,
} from '../access-rules';
import type { RuleCard, RuleRow } from './rule-cards';

/** The rules of one area. Those of an administrator can't be changed, as they have no effect. */
@Component({
  selector: `rule-card, user-rules-advert, user-rules-property, user-rules-reserve, user-rules-lease, user-rules-finances,
    user-rules-analysis, user-rules-site`,
  imports: [SwitchFieldComponent, TranslatePipe],
  template: `
    <h2>
      <button type="button" [attr.aria-expanded]="cardToggle()" (click)="cardToggle.set(!cardToggle())">
        <span class="name">{{ card().title | translate }}</span>
        <i class="icon" aria-hidden="true">{{ cardToggle() ? 'expand_less' : 'expand_more' }}</i>
      </button>
    </h2>
    @if (cardToggle()) {
      @for (row of rows(); track row.rule) {
        @if (row.kind === 'switch') {
          @let locked = locks()[row.rule];
          <switch-field
            [label]="row.label | translate"
            [description]="
              locked ? ((row.rule === 'pending' ? 'rule_pending_locked' : 'rule_hide_locked') | translate) : ''
            "
            [disabled]="userRules().admin || !!locked"
            [checked]="valueOf(row) === true"
            (checkedChange)="change(row, $event)"
          />
        } @else {
          <button
            type="button"
            class="row"
            aria-haspopup="listbox"
            [disabled]="userRules().admin"
            (click)="row.kind === 'types' ? showTransactionTypeOptions(row) : showOptions(level, row)"
          >
            <span class="name">{{ row.label | translate }}</span>
            <span #level class="level" [class.none]="valueOf(row) === 'without_permission'">{{ textOf(row) }}</span>
            <i class="icon" aria-hidden="true">arrow_drop_down</i>
          </button>
        }
      }
    }
  `,
  styleUrl: './rule-card.component.css',
  host: { class: 'card' },
})
export class RuleCardComponent {
  readonly card = input.required<RuleCard>();
  /**
   * Holds the rules of every area, not just this card's, since locks and the finance level are
   * read from here too.
   */
  readonly userRules = model.required<FilledRules>();

  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateUtils);
  readonly #area = computed(() => getResourceName(this.card().resource));
  /**
   * Cards start folded, and their rows aren't created until the card is opened.
   */
  protected readonly cardToggle = signal(false);
  /**
   * Keyed by rule name so the template can look up a row directly. Address and owner share one
   * lock, and a switch without an entry, such as adverts, gets undefined and stays free.
   */
  protected readonly locks = computed((): Record<string, boolean> => {
    const { hide, pending } = propertyLocks(this.userRules());
    return { hide_property_address: hide, hide_property_owner: hide, pending };
  });
  /**
   * Transaction types are of no use without access to the finance entries, so that row disappears
   * at the level without_permission. The stored types are kept and show again with a higher level.
   */
  protected readonly rows = computed(() => {
    const hasFinances = this.userRules().finances.finances !== 'without_permission';
    return this.card().rows.filter(({ kind }) => kind !== 'types' || hasFinances);
  });

  /**
   * The adverts area is itself a boolean, so it is returned whole. Other areas are objects from
   * which the row's rule is picked.
   */
  protected valueOf({ rule }: RuleRow): unknown {
    const rules = this.userRules()[this.#area()];
    return typeof rules === 'boolean' ? rules : (rules as Record<string, unknown>)[rule];
  }

  /**
   * An array holds transaction types and gives one translated name per type, joined by commas.
   * Other values are a single level, where a missing one is looked up as an empty string.
   */
  protected textOf(row: RuleRow): string {
    const value = this.valueOf(row);
    const keys = Array.isArray(value) ? transactionTypeKeys(value) : [getRuleLevelTranslateKey(String(value ?? ''))];
    return keys.map((key) => this.#texts.getTranslation(key)).join(', ');
  }

  /**
   * Adverts replaces its whole area with a boolean, while the other areas change one rule. The
   * casts switch off type checking here, so the row has to name a rule that exists in the area.
   * The editor recognises an untouched preset by object identity, so a new object also ends the
   * preset's name.
   */
  protected change({ rule }: RuleRow, value: unknown): void {
    const [area, rules] = [this.#area(), this.userRules()];
    this.userRules.set(
      area === 'adverts' ? { ...rules, adverts: !!value } : withRule(rules, area, rule as never, value as never),
    );
  }

  /**
   * Offers the levels that suit this area and rule, placed at the element showing the current one.
   * Closing the popover without an item leaves the rules as they are.
   */
  protected async showOptions(element: Element, row: RuleRow): Promise<void> {
    const levels = offeredLevels(this.#area(), row.rule);
    const items = levels.map((reference) => ({ name: getRuleLevelTranslateKey(reference), reference }));
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element });
    if (item) this.change(row, item.reference);
  }

  protected async showTransactionTypeOptions(row: RuleRow): Promise<void> {
    const choices = transactionTypes.map((value) => ({ value, name: value }));
    // Read straight from the finances, as the sole row of kind types belongs to that card.
    const chosen = this.userRules().finances.transaction_type;
    const types = await this.#dialogs.chooseSeveral({ title: row.label }, choices, chosen);
    // An empty array is truthy, so clearing the whole selection is saved as a change. A falsy
    // result leaves the rules untouched.
    if (types) this.change(row, types);
  }
}
