/*
 * Reaches signers in two ways: it opens the WhatsApp window with a prepared message, or asks the
 * document service to send its own message again. The parameters for the window are built by plain
 * functions outside the class, which get the translator as an argument and so can be tested
 * without Angular. The class keeps track of reminders under way and writes their outcome to the
 * shared draft.
 */
import { inject, Injectable, signal } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AgencyTexts } from '#core/language/agency-texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { markupToText } from '#core/markup/plain-markup';
import type { ParamsOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { messageContains, RequestError } from '#core/requests/request-error';
import { WhatsAppTemplateKey } from '#mail/text-template';
import type { Document, DocumentSigner } from '../../document';
import { documentKinds } from '../../document-kinds';
import { DocumentService } from '../../document.service';
import { documentRefusals } from '../../server-refusals';
import { wholeAddress } from '../content/file-address';
import { DocumentDraft } from '../document-draft.service';
import { hasNumber } from './signer-rules';

type Translate = (key: string) => string;

/** Asterisks make text bold in WhatsApp. */
function notice({ name, files: [file], text_templates }: Document, text: Translate): string {
  // A document written from a template has no file to link to, so the message contains its whole text.
  const content = file ? wholeAddress(file.url) : text_templates.map((one) => markupToText(one.content)).join('\n\n');
  // Only the first file counts. The code is undefined if there is no file or if the file has none.
  const code = file?.cript_sha256;
  // Parts are joined by blank lines. Without a code, an empty array is spread, so its paragraph
  // vanishes without leaving a gap. The address or text comes last.
  return [
    `${text('notify_whatsapp_1')} *${name}*.`,
    ...(code ? [`${text('notify_whatsapp_2')} *${code}*. ${text('notify_whatsapp_3')}.`] : []),
    `👉 ${text('notify_whatsapp_4')}.`,
    `*${text('important')}:* ${text('notify_whatsapp_5')}.`,
    `${text('notify_whatsapp_6')} *${name}*\n ${content}`,
  ].join('\n\n');
}

/** Requests for papers use the agency's template. Messages about other documents contain the file's fingerprint. */
export function whatsAppParams(
  document: Document,
  signer: DocumentSigner,
  text: Translate,
): ParamsOf<'WhatsAppSendComponent'> {
  const { deal, document_type, db_id } = document;
  // Spreading false or undefined adds nothing, so a signer without digits in their number yields
  // no "whatsappNumber" key at all. The deal is passed under "db_id" but with the value of its
  // "deal_key".
  return {
    contact: signer.signer,
    ...(hasNumber(signer) && { whatsappNumber: signer.signer_number }),
    ...(deal && { deal: { db_id: deal.deal_key, title: deal.title } }),
    ...(documentKinds[document_type].isRequest
      ? {
          document: { db_id },
          selectedTemplateId: WhatsAppTemplateKey.documentRequested,
          source: 'digital_real_estate',
        }
      : { defaultMessage: notice(document, text) }),
  };
}

/** Notifies a signer: again through the signature service, or by the user's own WhatsApp. */
@Injectable()
export class SignerNotices {
  readonly #documents = inject(DocumentService);
  readonly #draft = inject(DocumentDraft);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #agencyTexts = inject(AgencyTexts);
  /** Keys of the contacts who are being reminded. */
  readonly resending = signal<readonly string[]>([]);

  async whatsappShare(document: Document, signer: DocumentSigner): Promise<void> {
    // Noted before the first await, so the entry stays even if the user closes the window without
    // sending. signerFaults accepts a list of such keys and waives the e-mail address for them. A
    // new array is needed because signals compare by identity.
    this.#draft.withoutEmail.update((contacts) => [...contacts, signer.contact_id]);
    const params = whatsAppParams(document, signer, await this.#agencyTexts.translator());
    await this.#navigation.openModal('WhatsAppSendComponent', params, { style: 'whatsapp-sharing-size' });
  }

  async resendMessage({ contact_id, d4sign_key_signer = '' }: DocumentSigner): Promise<void> {
    // Ignores a second request for the same contact while the first is running. Other contacts can
    // be reminded at the same time. No await stands between this check and the next line, so two
    // calls can't both pass.
    if (this.resending().includes(contact_id)) return;
    this.resending.update((ids) => [...ids, contact_id]);
    try {
      // Turns the observable into a promise. A failed request, or one that completes without a
      // value, ends up in the catch block.
      await firstValueFrom(this.#documents.resendMessage(String(this.#draft.document().db_id), d4sign_key_signer));
      // Runs only after success. It maps over the signers handed to the callback, not over a list
      // read before the request, and replaces just the one with this key.
      this.#draft.follow(({ signers }) => ({
        signers: signers.map((one) => (one.contact_id === contact_id ? { ...one, message_status: 'delivered' } : one)),
      }));
      this.#notices.show('message_resended');
    } catch (error) {
      this.#notices.error(this.#whyNot(RequestError.from(error)));
    } finally {
      // Runs after success and failure alike. Without it, the check at the top would block this
      // contact from further reminders.
      this.resending.update((ids) => ids.filter((id) => id !== contact_id));
    }
  }

  /**
   * Returns a translation key in the general case, but finished text when the signer has to wait.
   */
  #whyNot({ message }: RequestError): string {
    if (!messageContains(message, documentRefusals.signerMustWait)) return 'error_on_resending';
    // The server's message supplies the waiting time: if its only digits are 45, "(60)" in the
    // translated text becomes "45", without the parentheses.
    return this.#texts.getTranslation('error_on_resending_whatsapp').replace('(60)', message.replace(/\D/g, ''));
  }
}
