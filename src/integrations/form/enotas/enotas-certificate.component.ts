/*
 * Uploads a certificate file with its password to the invoice provider and stores the answer in
 * the integration draft. The chosen file and password live in local signals until the provider
 * accepts them, and then they are cleared. The parent can start the upload through
 * `enviarCertificado` and learns the outcome as a boolean, while the reason for a refusal is shown
 * here. A missing file, a missing password and a failed request all take the same path through
 * `#fail`.
 */
import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { firstValueFrom } from 'rxjs';
import { RequestError } from '#core/requests/request-error';
import {
  ENotasAuthTypeEnum,
  ENotasFieldRequirementEnum,
  ENotasService,
  type PrefeituraCaracteristicas,
} from '#invoices/enotas.service';
import type { FieldValue } from '#widgets/fields/input-field.component';
import { InputFileComponent } from '#widgets/pictures/input-file.component';
import type { ENotas } from '../../integration';
import { IntegrationDraft } from '../integration-draft';
import { SECTION_PARTS } from '../section-parts';

/**
 * The company's digital certificate. Its password is sent to the provider with the file, and isn't part of the entry.
 */
@Component({
  selector: 'enotas-certificate',
  imports: [InputFileComponent, SECTION_PARTS],
  templateUrl: './enotas-certificate.component.html',
  styleUrl: '../section.css',
})
export class ENotasCertificateComponent {
  readonly certificadoDigital = input.required<FieldTree<ENotas['certificadoDigital']>>();
  readonly prefeituraCaracteristicas = input.required<PrefeituraCaracteristicas>();
  /** The chosen file, until it is sent. */
  readonly certificado = signal<File | undefined>(undefined);

  readonly #service = inject(ENotasService);
  readonly #draft = inject(IntegrationDraft);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Set exactly while an upload runs, so that a second call joins it instead of sending the file
   * again.
   */
  #sending: Promise<boolean> | undefined;
  protected readonly senha = signal<FieldValue>('');
  protected readonly sending = signal(false);
  protected readonly failure = signal('');
  /** The stored certificate stays valid until a new one is accepted. */
  protected readonly replacing = signal(false);
  /**
   * Counts as stored only with both a name and a blob key. Half an entry is treated as no
   * certificate.
   */
  protected readonly stored = computed(() => {
    const certificate = this.certificadoDigital()().value();
    return certificate.nome && certificate.blob_key ? certificate : undefined;
  });
  /**
   * Either reason is enough: the city hall may want the certificate for logging in, or for signing
   * the invoices.
   */
  protected readonly isNeeded = computed(() => {
    const { tipoAutenticacao, assinaturaDigital } = this.prefeituraCaracteristicas();
    return (
      tipoAutenticacao === ENotasAuthTypeEnum.Certificado ||
      assinaturaDigital === ENotasFieldRequirementEnum.Obrigatorio
    );
  });

  /**
   * Resolves with whether the provider has accepted the certificate. Calls during an upload wait for the same answer.
   */
  enviarCertificado(): Promise<boolean> {
    // `finally` runs its callback after the assignment, even if `#send` ends at once for want of a
    // file. So the field is always emptied afterwards, and a later call starts a new upload.
    return (this.#sending ??= this.#send().finally(() => (this.#sending = undefined)));
  }

  protected removerCertificado(): void {
    // Leaves the entry untouched. `reset` can therefore bring the stored certificate back into
    // view.
    this.replacing.set(true);
  }

  protected reset(): void {
    this.certificado.set(undefined);
    this.senha.set('');
    this.failure.set('');
    this.replacing.set(false);
  }

  /**
   * Turns failed requests into false instead of rejecting, so callers need to check the result.
   */
  async #send(): Promise<boolean> {
    // A null password becomes '' rather than the text 'null', which would pass the check below.
    const [file, password] = [this.certificado(), String(this.senha() ?? '')];
    if (!file || !password) return this.#fail('enotas_error_certificate');
    this.sending.set(true);
    try {
      const certificadoDigital = await firstValueFrom(this.#service.enviarCertificado(file, password));
      // Replaces just the certificate and keeps the rest of the entry as it is in the draft at
      // that moment, after the upload.
      this.#draft.adjust('eNotas', (entry) => ({ ...entry, certificadoDigital }));
      // Also drops the file, so the parent no longer finds one to send and a second save doesn't
      // upload it again.
      this.reset();
      return true;
    } catch (error) {
      // Status 400 gets the same text as a missing file or password, as the user has to correct
      // the input. Other failures say that the certificate wasn't sent.
      return this.#fail(
        RequestError.from(error).status === 400 ? 'enotas_error_certificate' : 'enotas_certificate_not_sent',
      );
    } finally {
      this.sending.set(false);
    }
  }

  /**
   * Scrolls to the card because the upload may have been started from elsewhere in the form. The
   * literal return type lets callers return the result directly.
   */
  #fail(key: string): false {
    this.failure.set(key);
    this.#host.scrollIntoView({ block: 'center' });
    return false;
  }
}
