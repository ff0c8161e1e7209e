import type { Services } from '#local/services';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { pipelineGroups, type StoredGroup } from './pipelines/pipeline-records.ts';

/** Finds a deal by a code such as "VND-12". */
export function dealByCode(services: Pick<Services, 'db'>, database: string, code: string): StoredDeal | undefined {
  const [, key, number] = /^(.+)-(\d+)$/.exec(code.trim()) ?? [];
  const [group] = key ? pipelineGroups(services).all(database, { key: key.toLowerCase() }) : [];
  return group && dealRecords(services).all(database, { group: group.db_id, number: Number(number) })[0];
}

/** Finds a deal by key or code: screens are opened with either. */
export function findDeal(services: Pick<Services, 'db'>, database: string, id: string): StoredDeal | undefined {
  return /^\d+$/.test(id) ? dealRecords(services).get(database, id) : dealByCode(services, database, id);
}

/** The highest deal number in the group. */
export function lastNumber(services: Pick<Services, 'db'>, database: string, group: number): number {
  const [last] = dealRecords(services).page(database, {
    where: { group },
    order: ['number'],
    descending: true,
    limit: 1,
  }).rows;
  return last?.number ?? 0;
}

/** Returns the next deal number of the group, and counts up. */
export function takeNumber(services: Pick<Services, 'db'>, database: string, group: number): number {
  const { next } = pipelineGroups(services).get(database, group) as StoredGroup;
  pipelineGroups(services).update(database, group, { next: next + 1 });
  return next;
}
