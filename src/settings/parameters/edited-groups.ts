import type { AgencyParameters } from '#core/agency/agency-parameters';
import { differ } from '#core/utils/differ';

const isGroup = (value: unknown): value is Record<string, unknown> =>
  value !== null && typeof value === 'object' && !Array.isArray(value);

/** The groups as they are to be saved: what wasn't edited stays as somebody else may have saved it meanwhile. */
export function editedGroups(groups: AgencyParameters, before: object, now: AgencyParameters): AgencyParameters {
  const merged = Object.entries(groups).map(([name, group]: [string, unknown]) => {
    const [old, latest] = [before, now].map((all) => (all as Record<string, unknown>)[name]);
    if (!isGroup(group) || !isGroup(old) || !isGroup(latest)) return [name, group];
    const kept = Object.entries(latest).filter(([member]) => !differ(group[member], old[member]));
    return [name, { ...group, ...Object.fromEntries(kept) }];
  });
  return Object.fromEntries(merged) as AgencyParameters;
}
