/*
 * Shows one signer and passes each edit on to the draft, which holds the list of signers. The
 * signer comes in as an input and isn't changed in place. Its contact_id ties it to its entry in
 * the draft, to its stored version and to its faults, so it has to identify one signer within the
 * document. What may be edited, reminded or removed without a question follows from comparing the
 * draft with what is stored.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import type { PhoneEntry } from '#core/user/user-profile';
import { countries } from '#widgets/fields/phone/countries';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { PhoneInputComponent } from '#widgets/fields/phone/phone-input.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type DocumentSigner, signerRoles } from '../../document';
import { isForSignature } from '../../document-menu';
import { DocumentStatusComponent } from '../../document-status.component';
import { DocumentDraft } from '../document-draft.service';
import { LinkedRecords } from '../linked-records.service';
import { SignerNotices } from './signer-notices.service';
import {
  allowedAuthMethodsOnEdit,
  type AuthMethod,
  changeSigner,
  hasNumber,
  isParty,
  removeSigner,
  type SignerFault,
  signerName,
} from './signer-rules';

const ROLES = signerRoles.map((type) => ({ name: `signer_item_action_${type}`, type }));
/**
 * The ending is appended to the signer's authentication method to form a translation key: 'whats'
 * and 'read' give 'whats_read'.
 */
const DELIVERY = {
  not_delivered: { icon: 'priority_high', ending: '_not_delivered' },
  delivered: { icon: 'done', ending: '_sent' },
  read: { icon: 'done_all', ending: '_read' },
};

/** One signer: address, role and status. */
@Component({
  selector: 'document-signer',
  imports: [
    DocumentStatusComponent,
    InputFieldComponent,
    NgTemplateOutlet,
    PhoneInputComponent,
    ProfileImageComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './document-signer.component.html',
  styleUrl: './document-signer.component.css',
  host: { role: 'group', '[attr.aria-label]': 'name()' },
})
export class DocumentSignerComponent {
  readonly signer = input.required<DocumentSigner>();
  /** Emits when the user wants to write to the signer by WhatsApp. */
  readonly shared = output();

  protected readonly draft = inject(DocumentDraft);
  protected readonly notices = inject(SignerNotices);
  readonly #records = inject(LinkedRecords);
  readonly #toasts = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);

  protected readonly roles = ROLES;
  protected readonly toggled = signal(false);
  protected readonly name = computed(() => signerName(this.signer()));
  protected readonly signs = computed(() => isForSignature(this.draft.document()));
  /**
   * A signer who has signed stays locked even while the others may still be edited.
   */
  protected readonly fixed = computed(() => !this.draft.editSignersPermitted() || this.signer().status === 'signed');
  protected readonly methods = computed(() => allowedAuthMethodsOnEdit(this.signer()));
  protected readonly emailErrors = computed(() => this.#errorsAt('signer_email'));
  protected readonly phoneErrors = computed(() => this.#errorsAt('signer_number'));
  /**
   * The signer as last stored. Undefined if the document has no stored version or the signer was
   * added since.
   */
  readonly #stored = computed(() =>
    this.draft.stored()?.signers.find(({ contact_id }) => contact_id === this.signer().contact_id),
  );
  /**
   * Fills the gaps of a partial or missing number. Without a country code, '+55' is used. The
   * signer's own alpha2Code wins over the lookup, which takes the first country in the list with
   * that code, so the flag can be ambiguous where countries share one.
   */
  protected readonly phone = computed((): PhoneEntry => {
    const { country_code, number, alpha2Code }: Partial<PhoneEntry> = this.signer().signer_number ?? {};
    const code = country_code || '+55';
    const flag = alpha2Code || countries.find((country) => country.country_code === code)?.alpha2Code;
    return { country_code: code, number: number ?? '', alpha2Code: flag ?? '', type: '' };
  });
  /**
   * Without a message status there is nothing to show, and the result is falsy.
   */
  protected readonly delivery = computed(() => {
    const { message_status, authentication_method } = this.signer();
    const how = message_status && DELIVERY[message_status];
    return how && { icon: how.icon, text: `${authentication_method}${how.ending}` };
  });
  /** The label of the reminder button. The button is hidden without one. */
  protected readonly reminder = computed(() => {
    const { status, d4sign_key_signer, authentication_method } = this.signer();
    // The document's stored status counts, so picking another status without saving neither shows
    // nor hides the button. The signer also needs a d4sign key.
    const waits = this.draft.stored()?.status === 'waiting_signature' && status === 'pending' && d4sign_key_signer;
    return waits && this.draft.may().write && (authentication_method === 'whats' ? 'resend_whats' : 'resend_email');
  });
  /** Reminders go to the stored address, so the user has to save a changed one first. */
  protected readonly addressChanged = computed(() => {
    const [now, stored] = [this.signer(), this.#stored()];
    // A signer without a stored version already differs here, so the comparison below can rely on
    // a stored one.
    if (now.authentication_method !== stored?.authentication_method) return true;
    // Only the address that the current method uses counts: while reminders go by WhatsApp, a
    // changed e-mail doesn't matter.
    return now.authentication_method === 'whats'
      ? now.signer_number?.number !== stored.signer_number?.number
      : now.signer_email !== stored.signer_email;
  });

  protected change(changes: Partial<DocumentSigner>): void {
    // Passes on only the fields that change. The list comes from the draft, not from the input, so
    // edits to other signers are kept.
    this.draft.change(({ signers }) => ({ signers: changeSigner(signers, this.signer().contact_id, changes) }));
  }

  protected setEmail(typed: string | number | null): void {
    const signer_email = String(typed ?? '');
    // An event that repeats the present address must not count as a change to the draft.
    if (signer_email !== this.signer().signer_email) this.change({ signer_email });
  }

  protected setMethod(method: string): void {
    this.change({ authentication_method: method as AuthMethod });
    // The method is switched even if the number is missing. The notice only tells the user to add
    // one.
    if (method === 'whats' && !hasNumber(this.signer())) this.#toasts.show('signer_number_required');
  }

  protected async remove(): Promise<void> {
    // Both statuses are the stored ones: the question is for signers from whom a signature is
    // already expected. Someone added since the last save isn't among them.
    const isAwaited = this.draft.stored()?.status === 'waiting_signature' && this.#stored()?.status === 'pending';
    const message = isParty(this.draft.document(), this.signer()) ? 'signer_remove_party' : 'signer_remove_other';
    const question = { title: 'signer_remove_question', message, params: { name: this.name() }, danger: true };
    // The dialog opens only if the first two conditions hold. Otherwise the signer is removed at
    // once, and a refusal leaves the list as it is.
    if (isAwaited && this.signs() && !(await this.#dialogs.confirm({ ...question, yes: 'remove', no: 'cancel' })))
      return;
    this.draft.change(({ signers }) => ({ signers: removeSigner(signers, this.signer().contact_id) }));
  }

  protected openContact(): void {
    const { contact_id: db_id, contact_type, signer } = this.signer();
    // The signer's contact_id goes on as the db_id of the person's record, and contact_type
    // decides which page opens.
    void this.#records.openPersonDetails({ db_id, contact_type, code: String(signer['code'] ?? '') });
  }

  /**
   * The draft checks all signers together, so this picks the faults of one signer and one field
   * and gives them the shape of field errors.
   */
  #errorsAt(at: SignerFault['field']): { kind: string; message: string }[] {
    return this.draft
      .signerFaults()
      .filter(({ contact_id, field }) => contact_id === this.signer().contact_id && field === at)
      .map(({ message }) => ({ kind: 'validateInput', message }));
  }
}
