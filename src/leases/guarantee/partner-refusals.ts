import { inject, Injectable } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';

type Known = readonly (readonly [part: string, key: string])[];

const NO_ACCESS = 'Permissão negada. O código de acesso da porto seguro no cadastro da imobiliária está vazio';
const INACTIVE: Known[number] = ['Imobiliária inativa para operação ou inexistente', 'account_actived_by_migra'];
const BROKER_DOWN = 'temporary_error_in_the_insurance_company';
const FIRM_DOWN = 'temporary_error_in_credpago_credit_analysis';

/** For each thing that partners are asked: what their refusals contain, and what is said when they don't answer. */
const REFUSALS = {
  bondQuote: {
    down: BROKER_DOWN,
    known: [
      [NO_ACCESS, 'account_actived_porto_quotation'],
      ['Recusado pela Análise de Risco', 'rejected_by_risk_analysis'],
      ['tenant_has_no_document', 'tenant_has_no_document'],
    ],
  },
  bondHire: { down: BROKER_DOWN, known: [INACTIVE, [NO_ACCESS, 'account_actived_porto']] },
  fireQuote: {
    down: BROKER_DOWN,
    known: [
      ['inferior a 50.000,00', 'insurance_minimum_base_value'],
      ['tenant_document', 'tenant_document_missing'],
      ["Params 'zipcode' is required", 'zipcode_missing'],
    ],
  },
  fireHire: { down: BROKER_DOWN, known: [INACTIVE] },
  credPago: {
    down: FIRM_DOWN,
    known: [
      ['credpago/credit_analysis_not_approved', 'credpago_rejected_by_risk_analysis'],
      ['credpago_not_enabled', 'first_activate_credpago_alert'],
      ['tenant phone is required!', 'tenant_phone_missing'],
      ['tenant birthday is required!', 'tenant_birthday_missing'],
    ],
  },
} satisfies Record<string, { down: string; known: Known }>;

export type PartnerRequest = keyof typeof REFUSALS;

export const brokerIsOff = (error: unknown): boolean =>
  RequestError.from(error).message.includes('migraseguros_not_enabled');

/** The key of what to say; nothing where the partner's own words are all there is. */
export function refusalKey(request: PartnerRequest, error: unknown): string | undefined {
  const { message, status } = RequestError.from(error);
  const { down, known }: { down: string; known: Known } = REFUSALS[request];
  if (brokerIsOff(error)) return 'migra_not_enabled_alert';
  // A bare number is the status of a reply without words.
  return known.find(([part]) => message.includes(part))?.[1] ?? (!status || /^\d*$/.test(message) ? down : undefined);
}

export interface RequiredData {
  of: 'tenant' | 'owner';
  /** Translation keys, or the insurer's own names. */
  fields: string[];
}

const FIELDS: Partial<Record<string, string>> = {
  dataNascimento: 'date_birth',
  cpfCnpj: 'cpf_cnpj',
  ...Object.fromEntries(['cep', 'cidade', 'logradouro', 'bairro', 'estado'].map((part) => [part, 'full_address'])),
};

/** What the insurer misses of the tenant, or else of the landlord: "cep_Principal;cpfCnpj_Proprietario". */
export function requiredData(message: string): RequiredData | undefined {
  const marker = ['_Principal', '_Proprietario'].find((one) => message.includes(one));
  if (!marker) return undefined;
  const names = message.split(';').flatMap((part) => (part.includes(marker) ? part.split(marker)[0]!.trim() : []));
  const fields = [...new Set(names.map((name) => FIELDS[name] ?? name))];
  return { of: marker === '_Principal' ? 'tenant' : 'owner', fields };
}

/** Tells why a partner said no, for long enough to be read. */
@Injectable({ providedIn: 'root' })
export class PartnerRefusals {
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);

  /** In the user's language. */
  textOf(request: PartnerRequest, error: unknown): string {
    const [key, { message }] = [refusalKey(request, error), RequestError.from(error)];
    const text = (one: string): string => this.#texts.getTranslation(one);
    if (key === 'tenant_has_no_document') return `${text(key)}. ${text('fix_and_update_steps')}`;
    if (key) return text(key);
    if (request === 'fireHire')
      return `${text('attention_error_contracting_fire_insurance')}. ${message}. ${text('fix_and_update_steps')}`;
    return request === 'bondHire' ? `${text('surety_bond_contract_error')} ${message}` : message;
  }

  tell(request: PartnerRequest, error: unknown): void {
    const long = request === 'fireHire' && !refusalKey(request, error);
    this.#notices.error(this.textOf(request, error), { duration: long ? 25_000 : 8000 });
  }
}
