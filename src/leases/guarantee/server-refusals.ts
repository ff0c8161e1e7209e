import { leaseRefusals } from '#leases/server-refusals';

/** Messages of insurers and the guarantee firm, passed on by the services. */
export const partnerRefusals = {
  insurerIsOff: leaseRefusals.insurerIsOff,
  accessCodeMissing: 'Permissão negada. O código de acesso da porto seguro no cadastro da imobiliária está vazio',
  agencyNotActive: 'Imobiliária inativa para operação ou inexistente',
  tenantRejected: 'Recusado pela Análise de Risco',
  tenantHasNoDocument: 'tenant_has_no_document',
  insuredTooLow: 'inferior a 50.000,00',
  tenantDocumentMissing: 'tenant_document',
  zipcodeMissing: "Params 'zipcode' is required",
  creditNotApproved: 'credpago/credit_analysis_not_approved',
  creditFirmIsOff: 'credpago_not_enabled',
  tenantPhoneMissing: 'tenant phone is required!',
  tenantBirthdayMissing: 'tenant birthday is required!',
} as const;
