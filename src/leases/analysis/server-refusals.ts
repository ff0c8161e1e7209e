/*
 * Names the texts of refused requests about analyses by short keys, with the provider's messages
 * in a map of their own.
 */
import { commonRefusals } from '#core/requests/server-refusals';

/**
 * The common refusals are spread first, so an entry here would replace one with the same key.
 */
export const analysisRefusals = {
  ...commonRefusals,
  homeMissing: 'It is necessary to add the property',
  applicantMissing: 'it is necessary to add at least one applicant',
  rentMissing: 'The rental value must be more than zero',
  landlordMissing: 'Property has no owner',
  analysisIsSent: 'The analysis is already with the provider',
} as const;

/** Messages of the provider, passed on by the services. */
export const providerRefusals = {
  zipcodeUnknown: 'locacao.endereco.cep',
  cpfInvalid: 'O campo pretendente.cpf não é um CPF válido',
  cnpjInvalid: 'O campo pretendente.cnpj não é um CNPJ válido',
} as const;
