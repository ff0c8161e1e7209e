import type { DemoAgency } from '#local/demo/agencies';
import type { Services } from '#local/services';
import { agentFields, builtInFields, serviceFields } from './built-in-fields.ts';
import { contactTags, startingTags } from './contact-tags.ts';
import { fieldDefinitions } from './custom-fields.ts';
import { mediaSources, startingSources } from './media-sources.ts';
import { writeNeighborhoods } from './neighborhoods.ts';
import { writePropertyCatalogue } from './property-catalogue.ts';

/** Writes the lists that a new agency starts with. */
export function writeStartingLists(services: Services, database: string, accountType: string): void {
  const fields = fieldDefinitions(services).records;
  for (const field of builtInFields) fields.insert(database, field);
  for (const tag of startingTags(accountType)) contactTags(services).insert(database, tag);
  for (const source of startingSources(accountType)) mediaSources(services).insert(database, source);
  writePropertyCatalogue(services, database);
}

/** What the demo agencies have added since. */
export function writeDemoLists(services: Services, { database, account_type, realEstate }: DemoAgency): void {
  const fields = fieldDefinitions(services).records;
  for (const field of account_type === 'saas' ? serviceFields : agentFields) fields.insert(database, field);
  writeNeighborhoods(services, database, realEstate.city ?? '');
}
