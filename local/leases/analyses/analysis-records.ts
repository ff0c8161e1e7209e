/*
 * Defines how analyses are stored and which values they can be filtered and sorted by; the column
 * functions derive those values from the record.
 */
import type { AnalysisSuitorStatus, CfAnalysis, CfAnalysisSuitor } from '#leases/analysis';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

export interface StoredSuitor extends Omit<CfAnalysisSuitor, 'action' | 'document_valid'> {
  status: AnalysisSuitorStatus;
}

export interface StoredAnalysis
  extends
    Stored,
    Pick<
      CfAnalysis,
      | 'name'
      | 'type'
      | 'status'
      | 'lease_value'
      | 'iptu_value'
      | 'condominium_value'
      | 'total_value'
      | 'lease'
      | 'deal'
      | 'property'
      | 'report'
    > {
  suitors: StoredSuitor[];
  /** The uid of the user who created it. */
  user: string;
  created_at: string;
  /** When it was last sent to the provider. */
  sent_at: string | null;
}

export const analysisRecords = openOnce<StoredAnalysis>({
  name: 'analysis',
  columns: {
    type: (analysis) => analysis.type,
    status: (analysis) => analysis.status,
    // Lower case, so that sorting by name ignores capitals.
    name: (analysis) => analysis.name.toLowerCase(),
    created_at: (analysis) => analysis.created_at,
    user: (analysis) => analysis.user,
    // Filled only while the provider's answer is awaited, although the record keeps its time. The
    // search for due reports relies on this to pass over drafts and finished analyses.
    sent_at: (analysis) => (analysis.status === 'waiting_analysis' ? (analysis.sent_at ?? '') : ''),
  },
  orders: [['created_at'], ['sent_at']],
});
