import {
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  input,
  model,
  output,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { type Contact, contactName } from '#contacts/contact';
import { type ParentName, ParentNameEnum } from '#contacts/contact-enums';
import { FoundContactComponent } from '#contacts/inputs/found-contact.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import type { LeaseTenant } from '../../lease';
import { documentKind, documentOf, toParty, withOnePayer } from './parties';
import { PartyContacts } from './party-contacts.service';

let nextId = 0;

/**
 * The tenants of a lease or the customers of a contract. One is the payer, whose CPF or CNPJ is required. Content is
 * placed below them.
 */
@Component({
  selector: 'payer-contacts, contract-contact',
  imports: [FormSectionComponent, FoundContactComponent, TranslatePipe],
  template: `
    <form-section
      [heading]="heading()"
      [action]="rows().length ? 'add' : ''"
      [actionDisabled]="disabled()"
      (act)="addContact()"
    >
      @for (contact of rows(); track contact.db_id) {
        @let shown = withUsualNames(contact);
        <div class="line">
          <found-contact [contact]="shown" />
          <label class="line">
            <input
              type="radio"
              [name]="group"
              [checked]="contact.payer"
              [disabled]="disabled()"
              (change)="changePayer($index)"
            />
            {{ 'payer' | translate }}<span class="visually-hidden">: {{ nameOf(shown) }}</span>
          </label>
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ' ' + nameOf(shown)"
            [disabled]="disabled()"
            (click)="removeContact($index)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        </div>
        @let kind = documentKind(contact.type);
        @if (contact.payer && !contact[kind] && (contact[kind] === '' || contact.db_id === unreadable())) {
          <button type="button" class="warning" (click)="completeDocument(contact)">
            <i class="icon" aria-hidden="true">badge</i>
            {{ (kind === 'cpf' ? 'contact_cpf_click_to_add' : 'contact_cnpj_click_to_add') | translate }}
          </button>
        }
      } @empty {
        <button type="button" class="add-block" [disabled]="disabled()" (click)="addContact()">
          <i class="icon" aria-hidden="true">add_circle_outline</i>{{ addText() | translate }}
        </button>
      }
      <ng-content />
    </form-section>
  `,
  styleUrl: '../blocks.css',
  styles: `
    form-section {
      grid-template-columns: minmax(0, 1fr);
    }
    label {
      min-block-size: var(--button);
    }
  `,
})
export class PayerContactsComponent {
  readonly contacts = model.required<LeaseTenant[]>();
  /** Translation keys. */
  readonly heading = input('contacts');
  readonly addText = input('add_contact');
  /** The contacts and the payer can't be changed, but a missing CPF or CNPJ can be added. */
  readonly disabled = input(false);
  readonly parentName = input<ParentName>(ParentNameEnum.lease);
  /** Makes a party of a found contact. */
  readonly convert = input(toParty);
  /** The contacts with the payer's CPF or CNPJ, which isn't a change by the user: it belongs to the contact. */
  readonly documentRead = output<LeaseTenant[]>();

  readonly #people = inject(PartyContacts);
  readonly #life = inject(DestroyRef);
  protected readonly group = `payer-${nextId++}`;
  protected readonly rows = computed(() => withOnePayer(this.contacts()));
  protected readonly documentKind = documentKind;
  protected readonly nameOf = contactName;
  /** The key of the payer if the CPF or CNPJ is unknown, because the contact comes from a search. */
  readonly #unread = computed(
    () => this.rows().find((row) => row.payer && (row[documentKind(row.type)] ?? null) === null)?.db_id,
  );
  /** The key of the payer if the contact couldn't be read. */
  protected readonly unreadable = signal('');

  constructor() {
    effect(() => {
      const key = this.#unread();
      const payer = untracked(this.rows).find(({ db_id }) => db_id === key);
      if (payer) untracked(() => this.#readDocument(payer));
    });
  }

  /** Agencies' own services may send a contact's name and picture in other fields. */
  protected withUsualNames(contact: LeaseTenant & { image_url?: string | null }): LeaseTenant {
    const { name, fullname, profile_image_url, image_url = null } = contact;
    return { ...contact, fullname: name || fullname, profile_image_url: profile_image_url || image_url };
  }

  async addContact(): Promise<void> {
    const added = await this.#people.pick(this.contacts(), 'contact', this.convert());
    if (added.length)
      this.contacts.set(withOnePayer([...this.rows(), ...added.map((party) => ({ ...party, payer: false }))]));
  }

  removeContact(index: number): void {
    this.contacts.set(withOnePayer(this.rows().toSpliced(index, 1)));
  }

  changePayer(index: number): void {
    this.contacts.set(withOnePayer(this.contacts(), index));
  }

  protected async completeDocument(party: LeaseTenant): Promise<void> {
    this.#takeDocument(party, await this.#people.complete(party, documentKind(party.type), this.parentName()));
  }

  #readDocument(party: LeaseTenant): void {
    this.#people
      .read(party)
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe((contact) => {
        this.unreadable.set(contact ? '' : party.db_id);
        this.#takeDocument(party, contact);
      });
  }

  #takeDocument({ db_id, type }: LeaseTenant, contact: Contact | undefined): void {
    if (!contact) return;
    const document = { [documentKind(type)]: documentOf(contact) };
    this.documentRead.emit(this.rows().map((row) => (row.db_id === db_id ? { ...row, ...document } : row)));
  }
}
