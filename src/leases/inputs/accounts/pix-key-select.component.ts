/*
 * Shows one contact's Pix keys as rows above a text field and closes the screen with a single
 * result. Row choice and typed text live in separate signals, and saving decides between them.
 * After a key is added, list and choice move to the saved contact's keys together.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact, PixKey } from '#contacts/contact';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { AccountRowsComponent } from './account-rows.component';
import type { OnlendingAccount } from './accounts';
import { PartyContacts } from '../parties/party-contacts.service';

/**
 * Lets the user choose one of a contact's Pix keys, or type a key or copied Pix code. Typed text closes it as a string.
 */
@Component({
  selector: 'pix-key-select',
  imports: [AccountRowsComponent, FormFrameComponent, FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-frame [title]="'select_pix_key' | translate" (save)="save()">
      <account-rows heading="pix_keys" [entries]="pixKeys()" [(chosen)]="pixSelected" (add)="addPix()" />
      <form-section>
        <input-field
          [label]="'pix_typed_code' | translate"
          [value]="pixQrcode()"
          (valueChange)="pixQrcode.set('' + ($event ?? ''))"
          (keydown.enter)="save()"
        />
      </form-section>
    </form-frame>
  `,
})
export class PixKeySelectComponent {
  readonly contact = input.required<Contact>();

  readonly screen = inject<Screen<PixKey | string>>(Screen);
  readonly #people = inject(PartyContacts);
  /**
   * Follows the contact, yet `addPix` can replace the list locally. A new contact input discards
   * that replacement.
   */
  protected readonly pixKeys = linkedSignal(() => this.contact().pix ?? []);
  protected readonly pixSelected = signal<OnlendingAccount | undefined>(undefined);
  protected readonly pixQrcode = signal('');

  /**
   * Typed text wins over a chosen row, and blanks alone count as no text. With neither, the screen
   * closes with undefined.
   */
  save(): void {
    this.screen.close(this.pixQrcode().trim() || this.pixKeys().find((key) => key === this.pixSelected()));
  }

  async addPix(): Promise<void> {
    const saved = await this.#people.complete(this.contact(), 'pix-container');
    if (!saved) return;
    // Look this up before `pixKeys` is replaced: rows are compared by identity, while the saved
    // list may hold new objects. The choice is therefore carried over by its `pix_key`.
    const chosen = this.pixKeys().find((key) => key === this.pixSelected());
    this.pixSelected.set(saved.pix.find(({ pix_key }) => pix_key === chosen?.pix_key));
    this.pixKeys.set(saved.pix);
  }
}
