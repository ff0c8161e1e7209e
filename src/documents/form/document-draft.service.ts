import { computed, inject, Injectable, signal } from '@angular/core';
import { form, required } from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { queryPair } from '#core/requests/query-text';
import { differ } from '#core/utils/differ';
import { PropertyReserveService } from '#deals/property-reserve.service';
import { type Document, fillDocument } from '../document';
import { DocumentRights } from '../document-rights';
import { type AgreementTitle, reservedProperty } from './document-links';
import { firstStepFault, hasGoneOut, toEdit } from './document-rules';
import { secondStepFault, signerFaults } from './signers/signer-rules';

type Edit = (document: Document) => Partial<Document>;

/** The document in the wizard, and what the user may still change of it. Both steps write to it directly. */
@Injectable()
export class DocumentDraft {
  readonly #rights = inject(DocumentRights);
  readonly #reserves = inject(PropertyReserveService);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #document = signal(fillDocument());
  readonly #untouched = signal(this.#document());
  readonly #stored = signal<Document | undefined>(undefined);
  readonly #reads = signal(0);

  readonly document = this.#document.asReadonly();
  /** The document as stored; undefined while it is new. */
  readonly stored = this.#stored.asReadonly();
  readonly may = computed(() => this.#rights.on(this.stored()));
  readonly changed = computed(() => differ(this.document(), this.#untouched()));
  /** True while people or a property of a linked record are being read. */
  readonly reading = computed(() => this.#reads() > 0);
  readonly fields = form(this.#document, (document) => required(document.name, { message: 'document_name_required' }));

  readonly #goneOut = computed(() => !!this.stored() && hasGoneOut(this.stored()!));
  readonly editLinksPermitted = computed(() => this.may().write && !this.#goneOut());
  /** A requested file can still be added after the request was sent. */
  readonly editContentPermitted = computed(
    () => this.editLinksPermitted() || (this.may().write && this.stored()?.status === 'waiting_file_attach'),
  );
  readonly editSignersPermitted = computed(
    () =>
      this.editLinksPermitted() ||
      (this.may().write && ['waiting_signature', 'pending_safe_creation'].includes(this.stored()?.status ?? '')),
  );

  /** The contacts whom the user has notified by WhatsApp: they need no e-mail address. */
  readonly withoutEmail = signal<readonly string[]>([]);
  readonly signerFaults = computed(() =>
    this.editSignersPermitted() ? signerFaults(this.document(), this.withoutEmail()) : [],
  );
  readonly firstStepFault = computed(() => (this.may().write ? firstStepFault(this.document(), this.#goneOut()) : ''));
  readonly secondStepFault = computed(() =>
    this.editSignersPermitted() ? secondStepFault(this.document(), this.signerFaults()) : '',
  );

  /** The keys of people who stay when a link that also names them is removed. */
  readonly pickedByHand = new Set<string>();

  readonly titleOf: AgreementTitle = (kind, code) => `${this.#texts.getTranslation(kind)} ${code}`;

  open(document: Document): void {
    this.#stored.set(document.db_id ? document : undefined);
    this.#untouched.set(toEdit(document));
    this.fields().reset(this.#untouched());
  }

  change(edit: Edit): void {
    this.#document.update((document) => ({ ...document, ...edit(document) }));
  }

  /** Changes the document without counting it as edited, so that closing asks no question. */
  follow(edit: Edit): void {
    this.change(edit);
    this.#untouched.update((document) => ({ ...document, ...edit(document) }));
  }

  /** Blocks saving until the answer has come. A failure shows a notice and changes nothing. */
  async read<T>(answer: Promise<T>, failure: string): Promise<T | undefined> {
    this.#reads.update((count) => count + 1);
    try {
      return await answer;
    } catch {
      if (failure) this.#notices.error(failure);
      return undefined;
    } finally {
      this.#reads.update((count) => count - 1);
    }
  }

  /** Links the deal's property, unless the user links another deal or property meanwhile. */
  async linkPropertyOfDeal(): Promise<void> {
    const { deal, property: before } = this.document();
    if (!deal) return;
    const reserves = firstValueFrom(this.#reserves.getReserveList(queryPair('deal_id', deal.deal_key)));
    const property = reservedProperty((await this.read(reserves, 'reserve_error_list')) ?? []);
    if (!property) return;
    this.follow((now) => (now.deal === deal && now.property === before ? { property } : {}));
  }
}
