/*
 * Builds the settings of a demo agency, in one of three sizes. A 'saas' agency gets contract
 * settings with installments disabled, other agencies get little more than their own data, and
 * 'serra-azul' gets the full set. Each result starts from the same base, and the first case that
 * fits returns. Nothing is stored here; the caller receives a new object.
 */
import type { AgencyParameters, AgreementChoice } from '#core/agency/agency-parameters';
import type { DemoAgency } from '#local/demo/agencies';
import { agreementTemplates } from '#local/mail/templates/agreement-templates';

/**
 * Pairs a template key with the title to show for it. The keys come from agreementTemplates, so
 * the settings and the templates share one value.
 */
const agreement = (text_template_key: string, title: string): AgreementChoice => ({ text_template_key, title });
/**
 * Default user for rentals and digital contracts in the full set. The user below is the default in
 * the contract settings.
 */
const leticia = { db_id: 'leticia-prado', fullname: 'Letícia Prado' };
const ana = { db_id: 'ana-martins', fullname: 'Ana Martins' };

/** The settings of a demo agency. */
export function demoParameters({ database, administrator, account_type, realEstate }: DemoAgency): AgencyParameters {
  const own: AgencyParameters = { database, namespace_administrator: administrator, real_estate_data: realEstate };
  // Shared by the first and the last case. The late payment fine here is 2, while the rental
  // settings further down have their own of 10, so a change to one doesn't reach the other. An
  // empty company name falls back to the trade mark.
  const contract = {
    interest_percent: 0.033,
    late_payment_fine_percent: 2,
    billing_days: 10,
    invoice_sending_suspend_days: 60,
    transference_data: `Pix: ${realEstate.email?.[0]}\nFavorecido: ${realEstate.company_name || realEstate.trade_mark}`,
    email: realEstate.email?.[0] ?? '',
    user_default: ana,
  };
  // Turns kinds into entries that number themselves: codes('contract') gives one entry with
  // code_type 'contract' and auto_generate true.
  const codes = (...kinds: string[]): AgencyParameters['codes'] =>
    kinds.map((code_type) => ({ code_type, auto_generate: true }));
  // Tested before the database name, so a 'saas' agency gets this short set whatever its database
  // is called.
  if (account_type === 'saas')
    return { ...own, invoice: { installment: 'disabled' }, contract, codes: codes('contract') };
  // Agencies that stop here have no contract, rental or invoice settings at all, so readers of
  // these settings must accept that they are missing.
  if (database !== 'serra-azul') return { ...own, codes: codes('property') };
  return {
    ...own,
    codes: codes('contact', 'lease', 'contract', 'property'),
    invoice: { installment: 'tenant' },
    contract,
    rental: {
      interest_percent: 0.033,
      late_payment_fine_percent: 10,
      management_fee_percent: 8,
      first_management_fee_percent: 100,
      default_service_fee: 0,
      billing_days: 10,
      guarantee_expiring_notify_days: 30,
      insurance_expiring_notify_days: 45,
      user_default: leticia,
      users_to_vacation_rental: ['all'],
      categories: {
        rent_receipt: { name: 'Locação', subcategory: 'Aluguel recebido' },
        rent_onlending: { name: 'Locação', subcategory: 'Repasse ao proprietário' },
      },
      onlending_report_auto_send_by_email: true,
      insurance_base_value: 100,
      property_damage: true,
      indoor_painting: true,
      external_painting: false,
      contract_fine: true,
    },
    digital_real_estate: {
      active: true,
      user_default: leticia,
      agreement_residential_default: agreement(agreementTemplates.residential, 'Contrato de locação residencial'),
      agreement_commercial_default: agreement(agreementTemplates.commercial, 'Contrato de locação comercial'),
      agreement_residential_guarantor_default: agreement(
        agreementTemplates.residential_guarantor,
        'Contrato de locação residencial com fiador',
      ),
      take_off_keys_text:
        'As chaves ficam na recepção da Alameda Lorena, 1050, de segunda a sexta das 9h às 18h30. Traga um documento com foto.',
      credit_approval_rate: 3,
      bail_guarantee: 3,
      manual_surety_bond: '',
      allowed_billing_days: ['1', '5', '10', '15'],
    },
    watermark: { position: 'BOTTOM_RIGHT', density: 40, save_original: true },
    block_duplicate_contacts: true,
    save_calendar_when_send_whatsapp: true,
    site_params: { site_url_addition: '' },
  };
}
