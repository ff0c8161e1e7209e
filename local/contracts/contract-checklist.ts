/*
 * Builds the unchecked checklist that a new contract starts with, from a fixed list of steps for
 * its type.
 */
import type { ContractChecklistItem } from '#contracts/contract';
import type { ContractType } from '#contracts/contract-enums';

/**
 * In the order of the checklist. A new contract type needs its own list here, or this won't
 * compile.
 */
const STEPS: Record<ContractType, readonly string[]> = {
  monthly_signature: [
    'Documentos do cliente',
    'Assinatura de Contrato',
    'Dados para a nota fiscal',
    'Início dos serviços combinado',
  ],
  daily_signature: ['Documentos do cliente', 'Assinatura de Contrato', 'Equipe reservada'],
  sale: [
    'Documentos do comprador',
    'Certidões do imóvel',
    'Assinatura de Contrato',
    'Registro em cartório',
    'Entrega das chaves',
  ],
};

/** The checklist of a new contract. */
export const newChecklist = (type: ContractType): ContractChecklistItem[] =>
  STEPS[type].map((name) => ({ name, checked: false }));
