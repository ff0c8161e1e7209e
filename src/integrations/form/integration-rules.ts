/*
 * Attaches the validation of all partners to the one form that holds an entry of every kind.
 * Conditions are functions that read the form's values or the city hall's signal, so rules come
 * and go as the user flips a switch or chooses a city, without registering them again. Rules of
 * kinds that aren't shown do no harm, because the draft hides those entries and hidden fields
 * aren't validated.
 */
import {
  applyWhen,
  disabled,
  max,
  min,
  required,
  type SchemaPath,
  type SchemaPathTree,
  validate,
} from '@angular/forms/signals';
import {
  ENotasAuthTypeEnum,
  ENotasFieldRequirementEnum,
  type PrefeituraCaracteristicas,
} from '#invoices/enotas.service';
import type { ENotas, Integration, IntegrationEntries, MigraSeguros, Whatsapp } from '../integration';

/** The highest number of matching properties to send to one contact. */
const maxInputValue = 100;

/**
 * A function instead of a value, so that conditions read the current city hall whenever they run.
 */
type CityHall = () => PrefeituraCaracteristicas | undefined;

/** The required fields of each partner. Some are only required while the integration is active. */
export function integrationRules(entries: SchemaPathTree<IntegrationEntries>, cityHall: CityHall): void {
  const { googleAnalytics, mailChimp } = entries;
  // These stand outside `whileOn`, so they are required even while the integration is switched
  // off.
  needs(entries.d4sign.api_key, entries.dwv.api_key, googleAnalytics.property_id, googleAnalytics.measurement_id);
  needs(mailChimp.api_key, mailChimp.audience_id, mailChimp.server_prefix);
  whileOn(entries.googleMaps, (on) => needs(on.api_key));
  whileOn(entries.devolusVistoria, (on) => needs(on.api_key));
  whileOn(entries.credPago, (on) => needs(on.api_key));
  whileOn(entries.PJBank, (on) =>
    needs(on.credential, on.api_key, on.account, on.transference_fee, on.transference_split),
  );
  whileOn(entries.migraSeguros, insurerRules);
  serviceInvoiceRules(entries.eNotas, cityHall);
  // The bank needs these before the integration can be activated.
  const slip = entries.kavoriBankSlip;
  // An inactive slip with the status "active" is the one case that needs none of these; switching
  // it on requires them again.
  applyWhen(
    slip,
    ({ value }) => value().active || value().status !== 'active',
    (on) => needs(on.name_or_company_name, on.cpf_cnpj, on.account),
  );
  whatsappRules(entries.whatsapp);
}

function whileOn<T extends Integration>(entry: SchemaPath<T>, rules: (entry: SchemaPathTree<T>) => void): void {
  applyWhen(entry, ({ value }) => value().active, rules);
}

/**
 * `required` accepts text made of blanks, so a second rule refuses it. The pattern needs at least
 * one blank, which leaves the empty text to `required` and avoids a double error. Numbers are
 * turned into text first.
 */
function needs(...fields: SchemaPath<unknown>[]): void {
  for (const field of fields) {
    required(field);
    validate(field, ({ value }) => (/^\s+$/.test(String(value())) ? { kind: 'required' } : undefined));
  }
}

function whatsappRules(entry: SchemaPathTree<Whatsapp>): void {
  for (const count of [entry.property_match_buy, entry.property_match_rent, entry.property_match_vacation_rental]) {
    // A count of 0 disables its own field, and disabled fields aren't validated. So 0 passes
    // although the minimum is 1, while 1000 is refused.
    disabled(count, { when: ({ value }) => value() === 0 });
    required(count);
    min(count, 1);
    max(count, maxInputValue);
  }
  required(entry.notification_overdue_invoice_to_tenant);
  required(entry.notification_overdue_invoice_to_sponsor);
}

function insurerRules(entry: SchemaPathTree<MigraSeguros>): void {
  needs(entry.company_name, entry.company_register_number, entry.company_email, entry.company_phone_number);
  needs(entry.company_zipcode, entry.company_address, entry.company_address_number);
  needs(entry.company_neighborhood, entry.company_city, entry.company_state);
  needs(entry.owner_name, entry.owner_cpf, entry.owner_email);
  needs(entry.bank_code, entry.bank_agency, entry.bank_account, entry.bank_holder, entry.bank_owner_document);
  needs(entry.company_phone_ddd, entry.installments_number, entry.payment_day);
  // `owner_phone_ddd` isn't among the needed fields above: it may stay empty, since `min` and
  // `max` skip empty values, but a given number must be within the range.
  for (const [field, least, most] of [
    [entry.company_phone_ddd, 11, 99],
    [entry.owner_phone_ddd, 11, 99],
    [entry.installments_number, 1, 12],
    [entry.payment_day, 1, 31],
  ] as const) {
    min(field, least);
    max(field, most);
  }
}

/** The login fields that a city hall needs. */
export function loginFields(
  type: ENotasAuthTypeEnum | undefined,
): ('usuarioAcessoProvedor' | 'senhaAcessoProvedor' | 'tokenAcessoProvedor')[] {
  if (type === ENotasAuthTypeEnum.UsuarioSenha) return ['usuarioAcessoProvedor', 'senhaAcessoProvedor'];
  // The secret phrase shares the token's field, so this type needs the token and the password but
  // no user name.
  if (type === ENotasAuthTypeEnum.FraseSecretaESenha) return ['tokenAcessoProvedor', 'senhaAcessoProvedor'];
  return type === ENotasAuthTypeEnum.Token ? ['tokenAcessoProvedor'] : [];
}

function serviceInvoiceRules(entry: SchemaPathTree<ENotas>, cityHall: CityHall): void {
  // Before a city is chosen there are no fields to fill in.
  applyWhen(
    entry,
    () => !!cityHall(),
    (known) => {
      whileOn(known, (on) => {
        needs(on.razaoSocial, on.cnpj, on.inscricaoMunicipal, on.email, on.descricaoServico);
        needs(on.endereco.cep, on.endereco.logradouro, on.endereco.bairro);
        // Whether these are needed differs by city hall, so the condition compares its current
        // setting for the same name.
        for (const name of ['regimeEspecialTributacao', 'codigoServicoMunicipal', 'itemListaServicoLC116'] as const)
          required<string | null>(on[name], {
            when: () => cityHall()?.[name] === ENotasFieldRequirementEnum.Obrigatorio,
          });
        for (const name of serviceTaxes) max(on[name], 100);
      });
      // Just the settings of the environment chosen by `producao` are checked; the other set may
      // stay incomplete.
      for (const [settings, producao] of [
        [known.configuracoesNFSeProducao, true],
        [known.configuracoesNFSeHomologacao, false],
      ] as const)
        applyWhen(
          settings,
          ({ valueOf }) => valueOf(known.producao) === producao,
          (used) => {
            // Numbering is outside `whileOn`, so it is required for an inactive entry too, unlike
            // the login below.
            needs(used.serieNFe, used.sequencialNFe, used.sequencialLoteNFe);
            for (const name of ['usuarioAcessoProvedor', 'senhaAcessoProvedor', 'tokenAcessoProvedor'] as const)
              required(used[name], {
                when: ({ valueOf }) =>
                  valueOf(known.active) && loginFields(cityHall()?.tipoAutenticacao).includes(name),
              });
          },
        );
    },
  );
}

/** Percentages of the service's value. */
export const serviceTaxes = ['aliquotaIss', 'valorIr', 'valorCofins', 'valorPis', 'valorCsll', 'valorInss'] as const;
