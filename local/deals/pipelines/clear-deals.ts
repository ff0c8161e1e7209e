/*
 * Empties whatever `where` selects, either by deleting the deals or by moving them to the stage
 * named in the query. `deleteStage` and `deleteGroup` call it first inside their transactions, so
 * no deal is left pointing at a removed stage.
 */
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Conditions } from '#local/store/conditions';
import { takeNumber } from '../deal-codes.ts';
import { dealRecords } from '../deal-records.ts';
import { deleteDeal } from '../deal-saving.ts';
import { pipelineStages } from './pipeline-records.ts';

/** Before a stage or group is deleted, its deals are moved or deleted, as the request says. */
export function clearDeals(services: Services, { database, user, query }: Call, where: Conditions): void {
  const { pipeline_to_id, exclude_all_deals } = query;
  const records = dealRecords(services);
  // Sorted by number, so that deals moving to another group draw their new numbers in the old
  // order.
  const deals = records.all(database, where, ['number']);
  if (!deals.length) return;
  if (exclude_all_deals === 'true') {
    for (const deal of deals) deleteDeal(services, database, deal, user.uid);
    return;
  }
  const target = pipelineStages(services).get(database, pipeline_to_id ?? '') ?? refuse(400, 'Pipeline has deals');
  // The target must survive the deletion. `where` names a stage or a group, and the comparison
  // with the absent one never matches.
  if (target.db_id === where['stage'] || target.group === where['group']) refuse(400, 'Pipeline has deals');
  for (const deal of deals) {
    const elsewhere = deal.group !== target.group;
    records.update(database, deal.db_id, {
      stage: target.db_id,
      favorite: 0,
      ...(elsewhere && { group: target.group, number: takeNumber(services, database, target.group) }),
    });
  }
}
