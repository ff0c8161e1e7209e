/** The keys of the text templates for online rental agreements. */
export const agreementTemplates = {
  residential: 'contrato-locacao-residencial',
  commercial: 'contrato-locacao-comercial',
  residential_guarantor: 'contrato-locacao-residencial-fiador',
} as const;
