/*
 * Gathers the settings area in one object: register hands the same services to one registration
 * function after another and then answers /states from a constant, while demo fills a single
 * agency's database.
 */
import type { LocalArea } from '#local/services';
import { writeDemoLists, writeStartingLists } from './catalogues.ts';
import { registerCities } from './cities.ts';
import { registerCustomFields } from './custom-fields.ts';
import { demoParameters } from './demo/demo-parameters.ts';
import { registerMediaSources } from './media-sources.ts';
import { registerNeighborhoods } from './neighborhoods.ts';
import { registerParameters } from './parameters.ts';
import { registerPropertyCatalogue } from './property-catalogue.ts';
import { inPortuguese } from './starting-words.ts';
import { states } from './states.ts';

export const settings: LocalArea = {
  register(services) {
    registerParameters(services);
    registerCustomFields(services);
    registerMediaSources(services);
    registerPropertyCatalogue(services);
    registerNeighborhoods(services);
    registerCities(services);
    services.api.get('/states', {}, () => states);
  },

  demo(services, agency) {
    services.documents.set('parameters', agency.database, demoParameters(agency));
    // The starting lists are written before the demo's own, into the same database, and depend on
    // the agency's account type.
    writeStartingLists(services, agency.database, agency.account_type, inPortuguese);
    writeDemoLists(services, agency);
  },
};
