import { Component, computed, inject, input, model, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { transactionTypes } from '#core/user/user-rules';
import { ChecksComponent } from '#settings/inputs/checks.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import {
  type FilledRules,
  getRuleLevelTranslateKey,
  offeredLevels,
  propertyLocks,
  transactionTypeKeys,
  withRule,
} from '../access-rules';
import type { RuleCard, RuleRow } from './rule-cards';

/** The rules of one area. A closed card summarizes them in one line. */
@Component({
  selector: 'rule-card',
  imports: [SwitchFieldComponent, TranslatePipe],
  template: `
    <h2>
      <button type="button" [attr.aria-expanded]="cardToggle()" (click)="cardToggle.set(!cardToggle())">
        <span class="name">{{ card().title | translate }}</span>
        @if (!cardToggle()) {
          <span class="summary">{{ summary() }}</span>
        }
        <i class="icon" aria-hidden="true">{{ cardToggle() ? 'expand_less' : 'expand_more' }}</i>
      </button>
    </h2>
    @if (cardToggle()) {
      @for (row of rows(); track row.rule) {
        @if (row.kind === 'switch') {
          @let locked = row.rule === 'pending' ? locks().pending : locks().hide;
          <switch-field
            [label]="row.label | translate"
            [description]="
              locked ? ((row.rule === 'pending' ? 'rule_pending_locked' : 'rule_hide_locked') | translate) : ''
            "
            [disabled]="locked"
            [checked]="valueOf(row) === true"
            (checkedChange)="change(row, $event)"
          />
        } @else {
          <button
            type="button"
            class="row"
            aria-haspopup="listbox"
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
  host: { class: 'card', '[class]': '"user-rules-" + card().area' },
})
export class RuleCardComponent {
  readonly card = input.required<RuleCard>();
  readonly userRules = model.required<FilledRules>();

  readonly #navigation = inject(Navigation);
  readonly #texts = inject(TranslateUtils);
  protected readonly cardToggle = signal(false);
  protected readonly locks = computed(() => propertyLocks(this.userRules()));
  protected readonly rows = computed(() => {
    const hasFinances = this.userRules().finances.finances !== 'without_permission';
    return this.card().rows.filter(({ kind }) => kind !== 'types' || hasFinances);
  });
  protected readonly summary = computed(() => {
    const levels = this.rows().flatMap((row) => (row.kind === 'level' ? [this.textOf(row)] : []));
    return [...new Set(levels)].filter(Boolean).join(' · ');
  });

  protected valueOf({ rule }: RuleRow): unknown {
    return (this.userRules()[this.card().area] as Record<string, unknown>)[rule];
  }

  protected textOf(row: RuleRow): string {
    const value = this.valueOf(row);
    const keys = Array.isArray(value) ? transactionTypeKeys(value) : [getRuleLevelTranslateKey(String(value ?? ''))];
    return keys.map((key) => this.#texts.getTranslation(key)).join(', ');
  }

  protected change({ rule }: RuleRow, value: unknown): void {
    this.userRules.update((rules) => withRule(rules, this.card().area, rule as never, value as never));
  }

  protected async showOptions(element: Element, row: RuleRow): Promise<void> {
    const levels = offeredLevels(this.card().area, row.rule);
    const items = levels.map((reference) => ({ name: getRuleLevelTranslateKey(reference), reference }));
    const item = await this.#navigation.openPopover(PopoverItemsComponent, { items }, { element });
    if (item) this.change(row, item.reference);
  }

  protected async showTransactionTypeOptions(row: RuleRow): Promise<void> {
    const options = transactionTypes.map((reference) => ({ name: this.#texts.getTranslation(reference), reference }));
    const params = { heading: row.label, options, chosen: this.userRules().finances.transaction_type };
    const types = await this.#navigation.openModal(ChecksComponent, params, { style: 'modal-question' });
    if (types) this.change(row, types);
  }
}
