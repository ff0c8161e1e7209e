/*
 * Lets the user pick one mail filter from a list of radio-like choices in a popover. The inner
 * component turns the filter types into choices and emits the chosen one. The modal around it
 * passes in the current type and closes its screen with the emitted value, which is what the
 * opener receives.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { MailFilterType } from '../email';

@Component({
  selector: 'mail-filter',
  imports: [ChoiceListComponent, TranslatePipe],
  template: `
    <choice-list
      [items]="typeList"
      [stateOf]="stateOf"
      [attr.aria-label]="'filter' | translate"
      (chosen)="closeFilter.emit($event)"
    >
      <ng-template let-type let-selected="selected">
        <i class="icon" aria-hidden="true">{{ selected ? 'radio_button_checked' : 'radio_button_unchecked' }}</i>
        {{ type | translate }}
      </ng-template>
    </choice-list>
  `,
  styles: `
    :host {
      display: block;
      min-inline-size: 200px;
    }
  `,
})
class MailFilterComponent {
  readonly selectedType = input.required<MailFilterType>();
  readonly closeFilter = output<MailFilterType>();

  readonly #texts = inject(TranslateUtils);
  /**
   * The values serve both as filters and as translation keys, in the order in which the object
   * declares them.
   */
  protected readonly typeList = Object.values(MailFilterType);
  /**
   * An arrow function, because the template hands it over without calling it and `this` has to
   * survive that. It reads `selectedType` at each call, so the mark follows the input.
   */
  protected readonly stateOf = (type: MailFilterType): ChoiceState => ({
    name: this.#texts.getTranslation(type),
    selected: type === this.selectedType(),
  });
}

/** Closes with the chosen filter. */
@Component({
  selector: 'mail-filter-modal',
  imports: [MailFilterComponent, TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'filter' | translate }}</h2>
    <mail-filter [selectedType]="type()" (closeFilter)="screen.close($event)" />
  `,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class MailFilterModalComponent {
  readonly type = input.required<MailFilterType>();
  readonly screen = inject<Screen<MailFilterType>>(Screen);
}
