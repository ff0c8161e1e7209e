import { inject, Injectable } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { findRefusal } from '#core/requests/find-refusal';
import { RequestError } from '#core/requests/request-error';
import { partnerRefusals } from './server-refusals';

type Known = Partial<Record<keyof typeof partnerRefusals, string>>;

const BROKER_DOWN = 'temporary_error_in_the_insurance_company';
const FIRM_DOWN = 'temporary_error_in_credpago_credit_analysis';

/** For each request to a partner: the texts for its refusals, and the text if it doesn't answer. */
const REFUSALS = {
  bondQuote: {
    down: BROKER_DOWN,
    known: {
      accessCodeMissing: 'account_actived_porto_quotation',
      tenantRejected: 'rejected_by_risk_analysis',
      tenantHasNoDocument: 'tenant_has_no_document',
    },
  },
  bondHire: {
    down: BROKER_DOWN,
    known: { agencyNotActive: 'account_actived_by_migra', accessCodeMissing: 'account_actived_porto' },
  },
  fireQuote: {
    down: BROKER_DOWN,
    known: {
      insuredTooLow: 'insurance_minimum_base_value',
      tenantDocumentMissing: 'tenant_document_missing',
      zipcodeMissing: 'zipcode_missing',
    },
  },
  fireHire: { down: BROKER_DOWN, known: { agencyNotActive: 'account_actived_by_migra' } },
  credPago: {
    down: FIRM_DOWN,
    known: {
      creditNotApproved: 'credpago_rejected_by_risk_analysis',
      creditFirmIsOff: 'first_activate_credpago_alert',
      tenantPhoneMissing: 'tenant_phone_missing',
      tenantBirthdayMissing: 'tenant_birthday_missing',
    },
  },
} satisfies Record<string, { down: string; known: Known }>;

export type PartnerRequest = keyof typeof REFUSALS;

export const brokerIsOff = (error: unknown): boolean =>
  RequestError.from(error).message.includes(partnerRefusals.insurerIsOff);

/** The translation key for a refusal; undefined if only the partner's own message explains it. */
export function refusalKey(request: PartnerRequest, error: unknown): string | undefined {
  const { message, status } = RequestError.from(error);
  const { down, known }: { down: string; known: Known } = REFUSALS[request];
  if (brokerIsOff(error)) return 'migra_not_enabled_alert';
  const key = findRefusal(message, partnerRefusals, known);
  // `message` is just the status if the reply had no text.
  if (key || (status && !/^\d*$/.test(message))) return key;
  return request === 'bondHire' && status >= 400 && status < 500 ? 'surety_bond_contract_error' : down;
}

export interface RequiredData {
  of: 'tenant' | 'owner';
  /** Translation keys, or the insurer's field names. */
  fields: string[];
}

const FIELDS: Partial<Record<string, string>> = {
  dataNascimento: 'date_birth',
  cpfCnpj: 'CPF/CNPJ',
  ...Object.fromEntries(['cep', 'cidade', 'logradouro', 'bairro', 'estado'].map((part) => [part, 'full_address'])),
};

/**
 * Reads the insurer's list of missing data of the tenant or the landlord, such as "cep_Principal;cpfCnpj_Proprietario".
 */
export function requiredData(message: string): RequiredData | undefined {
  const marker = ['_Principal', '_Proprietario'].find((one) => message.includes(one));
  if (!marker) return undefined;
  const names = message.split(';').flatMap((part) => (part.includes(marker) ? part.split(marker)[0]!.trim() : []));
  const fields = [...new Set(names.map((name) => FIELDS[name] ?? name))];
  return { of: marker === '_Principal' ? 'tenant' : 'owner', fields };
}

/** Longer texts are shown longer. */
function durationOf(request: PartnerRequest, key: string | undefined): number {
  if (key === 'tenant_has_no_document') return 10_000;
  if (request === 'fireQuote') return 5000;
  if (key) return 8000;
  return request === 'fireHire' ? 25_000 : request === 'bondHire' ? 8000 : 5000;
}

/** Shows why a partner refused a request. */
@Injectable({ providedIn: 'root' })
export class PartnerRefusals {
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  /** The translated text for a refusal. */
  textOf(request: PartnerRequest, error: unknown): string {
    const [key, { message }] = [refusalKey(request, error), RequestError.from(error)];
    const text = (one: string): string => this.#texts.getTranslation(one);
    if (key === 'tenant_has_no_document') return `${text(key)}. ${text('fix_and_update_steps')}`;
    if (key) return text(key);
    if (request === 'fireHire')
      return `${text('attention_error_contracting_fire_insurance')}. ${message}. ${text('fix_and_update_steps')}`;
    return request === 'bondHire' ? `${text('surety_bond_contract_error')} ${message}` : message;
  }

  /** Shows the text as a notice and returns it. */
  tell(request: PartnerRequest, error: unknown): string {
    const text = this.textOf(request, error);
    this.#notices.error(text, { duration: durationOf(request, refusalKey(request, error)) });
    return text;
  }
}
