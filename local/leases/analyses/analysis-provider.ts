/*
 * Stands in for a credit bureau: it prices applicants and makes up a report without any outside
 * request. The tenants' income gives the share that rent and charges take, that share shifts each
 * applicant's score, and the lowest score together with the share decides the recommendation.
 * Nothing is stored here; the caller saves the answer and the PDF.
 */
import { escapeHtml } from '#core/markup/escape-html';
import { toCents } from '#core/money/money';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import type { AnalysisFeeValues } from '#leases/analysis';
import { reais } from '#local/settings/agency-money';
import type { StoredAnalysis, StoredSuitor } from './analysis-records.ts';

/** The provider's price for one applicant. */
export const analysisFees: AnalysisFeeValues = { value: 29.9, organization_value: 49.9 };

/**
 * Applicants already analyzed are free. One new person and one new organization cost 29.9 + 49.9 =
 * 79.8.
 */
export const chargeable = (suitors: readonly Pick<StoredSuitor, 'status' | 'contact_type'>[]): number =>
  toCents(
    suitors
      .filter((suitor) => suitor.status !== 'analyzed')
      .reduce(
        (sum, suitor) =>
          sum + (suitor.contact_type === 'organization' ? analysisFees.organization_value : analysisFees.value),
        0,
      ),
  );

/** The highest share of the income that rent and charges should take. */
const MAX_SHARE = 0.3;

/**
 * A missing profile or amount counts as no income.
 */
const incomeOf = ({ financial_profile }: StoredSuitor): number =>
  (financial_profile?.value ?? 0) + (financial_profile?.secondary_value ?? 0);

/** Invents scores from the tax number and the share of the income, so that an applicant always gets the same ones. */
function scored(suitor: StoredSuitor, share: number): StoredSuitor {
  // The remainder keeps the seed between 0 and 996, and the same number gives the same seed.
  const seed = [...String(suitor.suitor.cpf ?? suitor.suitor.cnpj ?? suitor.contact_id)].reduce(
    (sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 997,
    7,
  );
  // Gives 420 to 899.
  const score_serasa = 420 + (seed % 480);
  // A share of 0.25 adds 120, 0.5 changes nothing, and 0.7 takes off 160.
  const ease = share <= MAX_SHARE ? 120 : share <= 2 * MAX_SHARE ? 0 : -160;
  // The upper limit matters: 899 + 120 = 1019 becomes 990.
  return { ...suitor, status: 'analyzed', score_serasa, score_fc: Math.min(Math.max(score_serasa + ease, 80), 990) };
}

export interface ProviderAnswer {
  suitors: StoredSuitor[];
  seem: string;
  recommendation: string;
  document: Buffer;
}

/** Invents a provider's report. */
export function analyse({
  name,
  suitors,
  total_value,
}: Pick<StoredAnalysis, 'name' | 'suitors' | 'total_value'>): ProviderAnswer {
  // Other applicants are scored too, but their income doesn't count towards the rent.
  const tenants = suitors.filter((suitor) => suitor.suitor_type.startsWith('tenant'));
  const income = tenants.reduce((sum, suitor) => sum + incomeOf(suitor), 0);
  // The income of a company isn't entered, so only its score counts.
  const byScore = !income && tenants.some((suitor) => suitor.contact_type === 'organization');
  // Charges of 3400 on an income of 10000 give 0.34. Without income the share is infinite, which
  // lowers every score and rules out a plain approval.
  const share = income ? total_value / income : byScore ? MAX_SHARE : Infinity;
  const rated = suitors.map((suitor) => scored(suitor, share));
  // The weakest applicant decides. An empty list would give Infinity, but saving refuses to send
  // one.
  const least = Math.min(...rated.map((suitor) => suitor.score_fc ?? 0));
  const burden = income
    ? `Aluguel e encargos: ${reais(total_value)}, ${Math.round(share * 100)}% da renda comprovada de ${reais(income)}.`
    : `Aluguel e encargos: ${reais(total_value)}, ${byScore ? 'empresa avaliada pela pontuação' : 'sem renda comprovada'}.`;
  // A score of 720 with a share of 0.34 still needs a guarantee, as both conditions must hold for
  // a plain approval.
  const recommendation =
    least >= 700 && share <= MAX_SHARE
      ? 'Aprovado'
      : least >= 500
        ? 'Aprovado com garantia: peça fiador, caução ou seguro-fiança'
        : 'Não recomendado sem garantia adicional';
  const people = rated.map(
    ({ suitor, score_fc, score_serasa }) => `${suitor.name || suitor.fullname}: FC ${score_fc}, Serasa ${score_serasa}`,
  );
  const lines = [
    name,
    '',
    burden,
    `Parecer: ${recommendation}`,
    '',
    ...people,
    '',
    'Análise simulada: nenhum birô de crédito foi consultado.',
  ];
  // Only the first line, the name, is printed large and bold.
  return {
    suitors: rated,
    seem: `<p>${escapeHtml(burden)}</p><p>O recomendável é comprometer <b>até ${MAX_SHARE * 100}%</b> da renda dos inquilinos.</p>`,
    recommendation,
    document: plainPdf(lines.map((text, i): PdfText[] => [{ text, x: 0, ...(!i && { bold: true, size: 16 }) }])),
  };
}
