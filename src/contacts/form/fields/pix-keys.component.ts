/*
 * Lets the user edit the list of Pix keys, on top of the rules in the pix-keys module. The
 * template reads each entry from the form tree and hands clicks to small methods, which write a
 * new entry or a whole new list back to the same tree. The contact is only read: its document,
 * phone and address fill new keys and are compared with typed ones.
 */
import { Component, inject, input } from '@angular/core';
import { type FieldTree, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { Contact, PixKey, PixKeyType } from '../../contact';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { differsFromDocument, newPixKey, pixKeyTypes, refilled, withPixKeyType } from './pix-keys';

/** The contact's keys for instant payments. One of them is the default. */
@Component({
  selector: 'pix-keys',
  imports: [FormField, FormSectionComponent, InputFieldComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form-section id="pix-container" class="pix-container" heading="pix_keys" action="add" (act)="addPixKey()">
      @for (key of keys(); track key) {
        @let entry = key().value();
        <div class="entry">
          <select-field
            [label]="'pix_key_type' | translate"
            [items]="types"
            [value]="entry.pix_key_type"
            (valueChange)="setType(key, $event)"
          />
          <input-field class="grow" [label]="'pix_key' | translate" [formField]="key.pix_key">
            @if (refill(entry).pix_key !== entry.pix_key) {
              <button
                type="button"
                class="icon-button"
                [title]="'use_contact_data' | translate"
                [attr.aria-label]="'use_contact_data' | translate"
                (click)="setPixKeyType($index)"
              >
                <i class="icon" aria-hidden="true">autorenew</i>
              </button>
            }
            <button
              type="button"
              class="icon-button"
              [class.differs]="entry.pix_key_type === 'cpf_cnpj' && entry.pix_key && differs(entry)"
              [title]="'avoid_payment_problems' | translate"
              [attr.aria-label]="'avoid_payment_problems' | translate"
              (click)="showCpfCnpjAlertPayment(entry.pix_key)"
            >
              <i class="icon" aria-hidden="true">info</i>
            </button>
          </input-field>
          <button
            type="button"
            class="icon-button"
            [class.default]="entry.default"
            [title]="'default_pix_key' | translate"
            [attr.aria-label]="'default_pix_key' | translate"
            [attr.aria-pressed]="entry.default"
            (click)="setDefault($index)"
          >
            <i class="icon" aria-hidden="true">{{ entry.default ? 'check_circle' : 'radio_button_unchecked' }}</i>
          </button>
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="('remove' | translate) + ' ' + entry.pix_key"
            (click)="remove($index)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        </div>
      }
    </form-section>
  `,
  styles: `
    .entry {
      display: grid;
      grid-template-columns: minmax(0, 2fr) minmax(0, 4fr) auto auto;
      align-items: start;
      gap: 12px;
    }
    .entry > .icon-button {
      margin: calc((var(--field-height) - var(--button)) / 2) -6px 0;
    }
    .default {
      color: var(--good);
    }
    .differs {
      color: var(--waiting);
    }
    @media (max-width: 719px) {
      .entry {
        grid-template-columns: minmax(0, 1fr) auto auto;
        gap: 8px 4px;
      }
      .entry > .icon-button {
        margin-inline: 0;
      }
      .grow {
        grid-row: 2;
        grid-column: 1 / -1;
      }
    }
  `,
})
export class PixKeysComponent {
  /**
   * The form node of the whole list. Adding, removing and choosing the default replace the list,
   * while a change of type or a refill replaces one entry.
   */
  readonly keys = input.required<FieldTree<PixKey[]>>();
  readonly contact = input.required<Contact>();
  readonly #dialogs = inject(Dialogs);
  protected readonly types = pixKeyTypes;

  /**
   * Changes nothing by itself. The template compares the result with the entry, and offers the
   * refill button only if the key would become a different one.
   */
  protected refill(entry: PixKey): PixKey {
    return refilled(entry, this.contact());
  }

  /**
   * Looks at the number alone, so the template first makes sure that the entry is a filled
   * cpf_cnpj key. It is false for a contact without a document number, as there is nothing to
   * compare with.
   */
  protected differs(entry: PixKey): boolean {
    return differsFromDocument(entry, this.contact());
  }

  /**
   * The present list decides both the type and the default: the first key is a cpf_cnpj key and
   * the default, the second a phone key, unless those types are taken. A fourth one is random and
   * starts empty.
   */
  protected addPixKey(): void {
    this.keys()().value.update((keys) => [...keys, newPixKey(keys, this.contact())]);
  }

  /**
   * Removing the default key leaves no key marked here; preparePixKeys then marks the first one
   * left.
   */
  protected remove(index: number): void {
    this.keys()().value.update((keys) => keys.toSpliced(index, 1));
  }

  /**
   * Switching to email or key_random replaces what was typed, even if the contact has nothing to
   * offer. With cpf_cnpj and phone, the typed key stays if the contact has no such data.
   */
  protected setType(key: FieldTree<PixKey>, type: string | null): void {
    key().value.update((entry) => withPixKeyType(entry, type as PixKeyType, this.contact()));
  }

  /** Fills the key from the contact's current data. */
  protected setPixKeyType(index: number): void {
    // The index comes from the template's loop over this same list, so the entry exists. A key
    // that the contact has no data for stays as it is.
    this.keys()[index]!().value.update((entry) => this.refill(entry));
  }

  /**
   * Writes the flag of each key, so that the old default is cleared in the same step: index 1 of
   * three gives false, true, false. Clicking the default again leaves it chosen.
   */
  protected setDefault(index: number): void {
    this.keys()().value.update((keys) => keys.map((key, i) => ({ ...key, default: i === index })));
  }

  /**
   * The warning about a different number needs a contact with a document number; without one, the
   * general text appears.
   */
  protected showCpfCnpjAlertPayment(key: string): void {
    const text = differsFromDocument({ pix_key: key }, this.contact()) ? 'pix_cpf_cnpj_different' : 'pix_payment_alert';
    void this.#dialogs.alert('avoid_payment_problems', text, { style: 'alert-payment' });
  }
}
