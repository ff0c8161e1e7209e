/*
 * Fills an agency's database with its first entries, in two steps: the lists chosen by account
 * type, then the extra entries of a demo agency. Fields, tags and sources go straight into their
 * collections, so the checks that the request handlers make for taken names and positions don't
 * run here.
 */
import type { DemoAgency } from '#local/demo/agencies';
import type { Services } from '#local/services';
import { agentFields, builtInFields, serviceFields } from './built-in-fields.ts';
import { contactTags, startingTags } from './contact-tags.ts';
import { fieldDefinitions } from './custom-fields.ts';
import { demoSources, mediaSources, startingSources } from './media-sources.ts';
import { writeNeighborhoods } from './neighborhoods.ts';
import { writePropertyCatalogue } from './property-catalogue.ts';
import type { Say } from './starting-words.ts';

/** Adds the lists that a new agency starts with. */
export function writeStartingLists(services: Services, database: string, accountType: string, say: Say): void {
  const fields = fieldDefinitions(services).records;
  for (const field of builtInFields) fields.insert(database, field);
  // Default tags keep their fixed key, such as 'lead'. The account type's own tags, such as
  // 'Investidor', go through say first.
  for (const tag of startingTags(accountType))
    contactTags(services).insert(database, { ...tag, name: tag.default ? tag.name : say(tag.name) });
  for (const source of startingSources(accountType))
    mediaSources(services).insert(database, { ...source, name: say(source.name) });
  writePropertyCatalogue(services, database, say);
}

/** Adds the entries that the demo agencies have created themselves. */
export function writeDemoLists(services: Services, { database, account_type, realEstate }: DemoAgency): void {
  const fields = fieldDefinitions(services).records;
  // A 'saas' agency gets serviceFields. Every other type gets agentFields and, below, also
  // demoSources.
  for (const field of account_type === 'saas' ? serviceFields : agentFields) fields.insert(database, field);
  if (account_type !== 'saas') for (const source of demoSources) mediaSources(services).insert(database, source);
  writeNeighborhoods(services, database, realEstate.city ?? '');
}
