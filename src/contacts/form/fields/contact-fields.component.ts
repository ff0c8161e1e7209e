import {
  Component,
  computed,
  inject,
  input,
  linkedSignal,
  type OnInit,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { type FieldTree, form } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import type { FieldGroups } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import { withRefusedEdits } from '#core/offline/changed-parts';
import { getAccountType } from '#core/user/current-agency';
import type { Contact } from '../../contact';
import { type ParentName, ParentNameEnum } from '../../contact-enums';
import { OrganizationFieldsService } from '../../organization-fields.service';
import { PersonFieldsService } from '../../person-fields.service';
import { BankAccountsComponent } from './bank-accounts.component';
import { asStored, changesOf, fromForm, isChanged, toForm, withKnownValues } from '../contact-changes';
import { ContactIdentityComponent } from '../contact-identity.component';
import { ContactLinksComponent } from '../links/contact-links.component';
import { ManagerChoiceComponent } from '../links/manager-choice.component';
import { ContactPictures } from '../contact-pictures.service';
import { entryRules, formFields, groupRules, nameRules } from '../contact-rules';
import { DealRotationChoiceComponent } from '../links/deal-rotation-choice.component';
import { FieldGroupsComponent } from './field-groups.component';
import { FieldSuggestions } from './field-suggestions.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { KnownContacts } from '../known-contacts.service';
import { LinkedPropertyComponent } from '../links/linked-property.component';
import { MediaSourcesComponent } from '../links/media-sources.component';
import { PixKeysComponent } from './pix-keys.component';
import { refusedField } from '../refusals';
import { TagPickerComponent } from '../links/tag-picker.component';

let nextId = 1;

/** The form with all fields of a contact. It edits a copy; the parent component saves it. */
@Component({
  selector: 'contact-fields',
  imports: [
    BankAccountsComponent,
    ContactIdentityComponent,
    ContactLinksComponent,
    ManagerChoiceComponent,
    DealRotationChoiceComponent,
    FieldGroupsComponent,
    FormSectionComponent,
    LinkedPropertyComponent,
    MediaSourcesComponent,
    PixKeysComponent,
    SwitchFieldComponent,
    TagPickerComponent,
    TranslatePipe,
  ],
  templateUrl: './contact-fields.component.html',
  styleUrls: ['../../../widgets/forms/form-columns.css', './contact-fields.component.css'],
  host: { class: 'form-columns' },
  providers: [ContactPictures, FieldSuggestions, KnownContacts],
})
export class ContactFieldsComponent implements OnInit {
  readonly contact = input.required<Contact>();
  readonly contactType = input<'person' | 'organization' | ''>('');
  /** "edit" for an existing record, any other value for a new one. */
  readonly formType = input('add');
  readonly parentName = input<ParentName>();
  /** Emits the edited record if it is valid. */
  readonly afterGetFieldValues = output<Contact>();

  readonly #personFields = inject(PersonFieldsService);
  readonly #organizationFields = inject(OrganizationFieldsService);
  readonly #texts = inject(TranslateUtils);
  protected readonly groups = viewChild(FieldGroupsComponent);

  /** The initial record. Later changes of `contact` are ignored, to keep what the user has typed. */
  readonly #start = linkedSignal(() => untracked(() => toForm({ ...this.#given(), refused: null })));
  protected readonly record = linkedSignal(() => untracked(() => toForm(withRefusedEdits(this.#given()))));
  protected readonly hasProperties = hasProperties(getAccountType());
  protected readonly isLead = computed(
    () =>
      this.parentName() === ParentNameEnum.leads ||
      this.#start().tags.includes('lead') ||
      this.#start().type === 'lead',
  );
  protected readonly form = form(this.record, (contact) => {
    nameRules(contact);
    groupRules(contact);
    entryRules(contact);
  });

  // Another contact's form may already be open below this one.
  protected readonly formId = document.getElementById('contact-form') ? `contact-form-${nextId++}` : 'contact-form';
  protected readonly known = computed(() => this.#start().tags);
  protected readonly fieldTree = computed(() => this.form.fields as FieldTree<FieldGroups>);
  /** "persons_associated" of a person, "persons" of an organization. */
  protected readonly contactAssociated = computed(() =>
    this.#start().type === 'organization' ? this.form.persons : this.form.persons_associated,
  );
  protected readonly fieldsFailed = signal(false);
  #loaded?: Promise<void>;
  readonly #attempts = new SaveAttempts(this.form, this.formId, () => this.groups()?.unfoldFaults());
  readonly faults = this.#attempts.faults;
  readonly failure = this.#attempts.failure;

  ngOnInit(): void {
    if (!this.record().fields) this.#loaded = this.loadFields();
    else this.#showFaults();
  }

  isChanged(): boolean {
    return isChanged(this.record(), this.#start());
  }

  /** Only the changed fields, because other users may have changed the rest. */
  changes(): Partial<Contact> {
    return changesOf(this.record(), this.#start());
  }

  /** The record as it was when the form was opened. */
  opened(): Contact {
    return asStored(this.#start());
  }

  async emitFieldValues(): Promise<void> {
    // The configurable fields have rules of their own, so wait until they are loaded.
    await this.#loaded;
    if (this.#attempts.check()) this.afterGetFieldValues.emit(fromForm(this.record(), this.#start()));
  }

  /** Shows why the server has refused the record. */
  refuse(message: string): void {
    this.#attempts.refuse(message, refusedField(this.form, message));
  }

  #given(): Contact {
    return { ...this.contact(), type: this.contact().type ?? (this.contactType() || 'person') };
  }

  protected async loadFields(): Promise<void> {
    this.fieldsFailed.set(false);
    try {
      const organization = this.#start().type === 'organization';
      const groups = await firstValueFrom(
        organization
          ? this.#organizationFields.getOrganizationFieldsGrouped()
          : this.#personFields.getPersonFieldsGrouped(),
      );
      const { email } = this.#start();
      const fields = withKnownValues(groups, {
        email: email ? [email] : [],
        country: this.#texts.getTranslation('brazil'),
      });
      this.#start.update((start) => ({ ...start, fields }));
      this.record.update((record) => ({ ...record, fields }));
      this.#showFaults();
    } catch {
      this.fieldsFailed.set(true);
    }
  }

  /** Shows at once that a stored CPF or CNPJ is wrong, or that the gender is missing. */
  #showFaults(): void {
    for (const field of formFields(this.form)) {
      if (['cpf', 'cnpj', 'gender'].includes(field().value().field_id))
        (field.value as FieldTree<unknown>)().markAsTouched();
    }
  }
}
