/*
 * Lists the limits that apply to a user's reserves, or a single sentence if the user has none. The
 * inputs are first judged by the shared permission rule, and the template then picks one of the
 * two views. Limits in minutes become a text in days or hours, and an empty limit is shown as
 * unlimited.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import type { UserRules } from '#core/user/user-rules';
import { inDaysOrHours, isUnbound } from './reserve-rules';

/** The agency's limits for the user's reserves. */
@Component({
  selector: 'reserve-rules-info',
  imports: [TranslatePipe],
  template: `
    <h2>{{ 'reserve_rules' | translate }}</h2>
    @if (hasPermission()) {
      <p>{{ 'reserve_rules_none' | translate }}</p>
    } @else {
      <dl>
        @for (limit of limits(); track limit.name) {
          <dt>{{ limit.name | translate }}</dt>
          <dd>{{ limit.text || ('reserve_rule_unlimited' | translate) }}</dd>
        }
      </dl>
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
      inline-size: 320px;
      max-inline-size: 100%;
      padding: 16px;
    }
    h2,
    p,
    dl,
    dd {
      margin: 0;
      font-size: inherit;
    }
    dl {
      display: grid;
      grid-template-columns: 1fr auto;
      gap: 8px 16px;
    }
    p,
    dt {
      color: var(--ink-second);
    }
    dd {
      font-weight: 550;
      text-align: end;
    }
  `,
})
export class ReserveRulesInfoComponent {
  readonly isAdmin = input(false);
  readonly rules = input<UserRules['reserve']>();

  readonly #texts = inject(TranslateUtils);
  /**
   * Missing rules don't make a user unbound. Such a user sees the list, with each limit shown as
   * unlimited.
   */
  protected readonly hasPermission = computed(() => isUnbound({ admin: this.isAdmin(), reserve: this.rules() }));
  protected readonly limits = computed(() => {
    const { time_limit, extend_limit, new_reserve_after, max_reserves_active } = this.rules() ?? {};
    // The names are translation keys and also identify the rows in the template's loop, so they
    // must stay distinct.
    return [
      { name: 'reserve_rule_time', text: this.#duration(time_limit) },
      { name: 'reserve_rule_extension', text: this.#duration(extend_limit) },
      { name: 'reserve_rule_again', text: this.#duration(new_reserve_after) },
      { name: 'reserve_rule_count', text: max_reserves_active },
    ];
  });

  /**
   * Zero or missing minutes give an empty text, which the template replaces with the word for
   * unlimited. 2880 minutes become 2 with the unit 'day', and 1500 become 25 with 'hour', because
   * they are no whole number of days.
   */
  #duration(minutes?: number): string {
    if (!minutes) return '';
    const { count, unit } = inDaysOrHours(minutes);
    return `${count} ${this.#texts.getTranslationPluralized(count, unit).toLowerCase()}`;
  }
}
