/*
 * Edits the rental and invoice groups that new leases start from. `#draft` is the editable copy of
 * `#original`, and `fields` is the form over that draft. The popovers for categories and users
 * write their picks through the same fields, so these count as changes like typed text. Saving
 * fills emptied fields, checks the draft and leaves storing and closing to the base class.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { disabled, form, FormField, max } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { fillParameters, rentalToSave } from '#core/agency/fill-parameters';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { UsersService } from '#core/user/users.service';
import { categoryNames } from '#financial/financial-category';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickFieldComponent } from '#widgets/forms/pick-field.component';
import { SaveAttempts, showFirstMistake } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { isPicked } from '#widgets/users/user-selection';
import { UsersSelectComponent } from '#widgets/users/users-select.component';
import { DefaultUserComponent } from './default-user.component';
import { InstallmentFieldComponent } from './installment-field.component';
import { leaseBookings } from './lease-bookings';
import { ParametersEditor } from './parameters-editor';

/**
 * Shared by `attempts` and `showFirstMistake`, so that both refer to the same form.
 */
const FORM = 'lease-parameters-form';

/** The initial settings of new leases. */
@Component({
  selector: 'lease-parameters',
  imports: [
    DefaultUserComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputCheckboxComponent,
    InputFieldComponent,
    InstallmentFieldComponent,
    PickFieldComponent,
    ReadingNoteComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './lease-parameters.component.html',
  styleUrl: '../inputs/field-grid.css',
})
export class LeaseParametersComponent extends ParametersEditor {
  readonly #navigation = inject(Navigation);
  readonly #usersService = inject(UsersService);
  readonly #texts = inject(TranslateUtils);

  readonly #original = computed(() => ({ rental: this.filled().rental, invoice: this.filled().invoice }));
  /**
   * Starts again from `#original` whenever that changes, which drops all edits.
   */
  readonly #draft = linkedSignal(this.#original);
  protected readonly fields = form(this.#draft, (draft) => {
    const { rental } = draft;
    // Passed as a function, because the input has no value from the parent yet when the form is
    // created.
    disabled(draft, () => this.readOnly());
    // 100 itself is still valid.
    max(rental.management_fee_percent, 100);
    max(rental.first_management_fee_percent, 100);
  });
  protected readonly attempts = new SaveAttempts(this.fields, FORM);

  protected readonly bookings = leaseBookings;
  protected readonly coverages = ['property_damage', 'indoor_painting', 'external_painting', 'contract_fine'] as const;
  protected readonly users = rxResource({ stream: () => this.#usersService.getAllUsers() });
  /**
   * The stored list holds user ids or the word "all", which is no id and so selects nobody here.
   * Ids of users who are no longer in the list are dropped as well.
   */
  readonly #usersSelected = computed(() => {
    const chosen = this.#draft().rental.users_to_vacation_rental;
    return this.users.hasValue() ? this.users.value().filter(({ db_id }) => chosen.includes(db_id)) : [];
  });
  /** If all chosen users have left, nobody is notified. */
  protected readonly vacationUsers = computed(() => {
    // Stays empty until the users are loaded, because "none" would be wrong while the names are
    // merely unknown. With "5" and "9" stored and only "5" still in the list, the text is that one
    // user's name. With "9" alone it is "none".
    if (!this.users.hasValue()) return '';
    const names = this.#usersSelected().map(({ fullname }) => fullname);
    const all = this.#draft().rental.users_to_vacation_rental.includes('all');
    return names.join(', ') || this.#texts.getTranslation(all ? 'all' : 'none');
  });

  constructor() {
    super();
    this.keep(this.#draft, this.#original);
  }

  protected categoryOf(kind: string): string {
    // "Receitas" with the subcategory "Aluguel" gives "Receitas › Aluguel". Without a subcategory
    // there is no separator, and a kind without a category gives an empty text.
    const { name, subcategory } = this.#draft().rental.categories[kind] ?? {};
    return [name, subcategory].filter(Boolean).join(' › ');
  }

  protected async chooseCategory({ kind, side }: (typeof leaseBookings)[number], element: Element): Promise<void> {
    const params = { categoryType: side, showButtonAdd: false };
    const line = await this.#navigation.openPopover('TransactionCategoriesComponent', params, { element });
    // A popover that closes without a single line leaves the category as it was.
    if (!line || Array.isArray(line)) return;
    const { category: name, subcategory } = categoryNames(line);
    // Takes the old entry of this kind out and adds the new one in a new object. A line without a
    // name therefore clears the category and keeps the other kinds.
    this.fields.rental
      .categories()
      .value.update(({ [kind]: _before, ...others }) => (name ? { ...others, [kind]: { name, subcategory } } : others));
  }

  protected async chooseVacationUsers(element: Element): Promise<void> {
    // The popover needs the list of users. Without it, this click only starts another read and
    // shows an error, and the user has to click again.
    if (!this.users.hasValue()) {
      this.users.reload();
      return this.notices.error('list_load_error');
    }
    const usersSelected = this.#usersSelected().map(({ db_id, fullname }) => ({ db_id, fullname }));
    const params = { multipleSelectEnabled: true, users: this.users.value(), usersSelected };
    const picks = await this.#navigation.openPopover(UsersSelectComponent, params, { element, style: 'users-popover' });
    const keys = picks?.filter(isPicked).map(({ db_id }) => db_id);
    // No result from the popover leaves the field alone. Picking "5" and "9" stores these two ids,
    // and an empty selection stores "all".
    if (keys) this.fields.rental.users_to_vacation_rental().value.set(keys.length ? keys : ['all']);
  }

  protected async updateLeaseParameters(): Promise<void> {
    // Emptied fields get their defaults.
    const { rental, invoice } = fillParameters(this.#draft());
    // The default user is checked before the form's own rules and has its own message. If either
    // check fails, nothing is sent.
    this.failure.set(rental.user_default?.db_id ? '' : 'lease_user_default_required');
    if (this.failure()) showFirstMistake(FORM);
    else if (this.attempts.check()) await this.storeAndClose({ rental: rentalToSave(rental), invoice });
  }
}
