import type { Services } from '#local/services';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { pipelineGroups, type StoredGroup } from './pipelines/pipeline-records.ts';

/** The deal that people call VND-12. */
export function dealByCode(services: Pick<Services, 'db'>, database: string, code: string): StoredDeal | undefined {
  const [, key, number] = /^(.+)-(\d+)$/.exec(code.trim()) ?? [];
  const [group] = key ? pipelineGroups(services).all(database, { key: key.toLowerCase() }) : [];
  return group && dealRecords(services).all(database, { group: group.db_id, number: Number(number) })[0];
}

/** By its key or by its code: screens are opened with either. */
export function findDeal(services: Pick<Services, 'db'>, database: string, id: string): StoredDeal | undefined {
  return /^\d+$/.test(id) ? dealRecords(services).get(database, id) : dealByCode(services, database, id);
}

/** The highest number that a deal of the group has. */
export function lastNumber(services: Pick<Services, 'db'>, database: string, group: number): number {
  const [last] = dealRecords(services).page(database, {
    where: { group },
    order: ['number'],
    descending: true,
    limit: 1,
  }).rows;
  return last?.number ?? 0;
}

/** Takes the group's next number. */
export function takeNumber(services: Pick<Services, 'db'>, database: string, group: number): number {
  const { next } = pipelineGroups(services).get(database, group) as StoredGroup;
  pipelineGroups(services).update(database, group, { next: next + 1 });
  return next;
}
