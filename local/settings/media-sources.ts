/*
 * Keeps the list of places that contacts come from, including the advert portals among them. The
 * upper half defines the collection and hands its rules to registerKeptList, which serves the
 * requests and calls back to check, name and protect entries. The lower half builds the records
 * that new and demo agencies start with. Settings link the two: a source that has them is a
 * portal, which can be deactivated but not deleted.
 */
import { shapeOf } from '#local/rest/shapes';
import { type AdvertField, type MediaSource, NO_MEDIA_SOURCE } from '#settings/media-source';
import { foldAccents } from '#core/texts/fold-accents';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { namedOr400, registerKeptList } from './kept-list.ts';
import { openOnce } from '#local/store/open-once';

export type StoredSource = Omit<MediaSource, 'db_id'> & Stored;

/** The sources of the agencies' contacts. Contacts and rotations store them by name. */
export const mediaSources = openOnce<StoredSource>({
  name: 'media_source',
  columns: {
    // Stores the folded name, so a lookup must fold its text as well. Names that differ only in
    // accents count as the same: 'Indicacao' is refused when 'Indicação' exists.
    name: (source) => foldAccents(source.name),
    active: (source) => source.active,
    // Follows from the settings and not from the type, so a source with null settings is never
    // listed as a portal.
    portal: (source) => !!source.settings,
  },
  orders: [['name']],
});

export function registerMediaSources(services: Services): void {
  const records = mediaSources(services);
  registerKeptList<StoredSource>(services, {
    records,
    plural: '/media-sources',
    single: '/media-source',
    wrap: shapeOf<StoredSource>('media_source'),
    // Only the exact text 'true' limits the list to active portals. Any other value returns all
    // sources, inactive ones included.
    read: ({ database, query }) =>
      records.all(database, query['only_integrations'] === 'true' ? { portal: true, active: true } : {}, ['name']),
    // Registration compares this name before and after an update and reports a rename when they
    // differ. The comparison is exact, so correcting an accent also counts as a rename.
    nameOf: ({ name }) => name,
    logged: true,
    // For an update, sent is the stored record with the changes laid over it, so a request without
    // active keeps the stored state. The default of true matters for new sources. Inactive is
    // always worked out from active, so the two can't disagree after a save.
    checked: ({ active = true, ...sent }, database, before) => {
      // Contacts with an unknown source have this one, so it can't be renamed.
      if (before?.name === NO_MEDIA_SOURCE) refuse(403, 'Media source can not be changed');
      const name = namedOr400(sent.name);
      // Leaves out the record being updated, so a source can be saved under its own name. A new
      // source has no record before it, so any match is refused. The name is already trimmed at
      // this point.
      if (records.all(database, { name: foldAccents(name) }).some((other) => other.db_id !== before?.db_id))
        refuse(409, 'Media source already exists');
      // The portal decides which fields it needs, so the agency can't change them.
      return {
        name,
        active,
        inactive: !active,
        default: sent.default === true,
        type: before?.type ?? 'source',
        settings: before?.settings ?? null,
      };
    },
    // Adverts need their portals, so an agency can only deactivate them.
    mayRemove: ({ name, settings }) =>
      void ((settings || name === NO_MEDIA_SOURCE) && refuse(403, 'Media source can not be deleted')),
  });
}

const text = (name: string, position: number, required = false): AdvertField => ({
  name,
  type: 'text',
  value: '',
  required,
  position,
});
const yesNo = (name: string, position: number): AdvertField => ({
  name,
  type: 'boolean',
  value: false,
  required: false,
  position,
});
/**
 * Starts at the number 0, where a yes/no field starts at false and a choice at the text 'Não'. The
 * value's type has to fit the field's type.
 */
const plan = (name: string, position: number): AdvertField => ({
  name,
  type: 'plan',
  value: 0,
  required: false,
  position,
});
const choice = (name: string, position: number): AdvertField => ({
  name,
  type: 'select',
  value: 'Não',
  required: false,
  position,
});

/**
 * Stored as the settings of a portal's source. Updates copy the stored settings, so requests can't
 * change them.
 */
interface Portal {
  integration_type: 'xml' | 'api';
  unlimited_plan: boolean;
  only_unlimited_plan: boolean;
  fields: AdvertField[];
}

/**
 * Several portals below hold this same object, so code that changed it in place would change it
 * for all of them.
 */
const code = text('Código do cliente', 1, true);
/**
 * Each key becomes the name of a source. Contacts refer to sources by name, so a new key here
 * doesn't rename what agencies have already stored.
 */
const portals: Record<string, Portal> = {
  ZAP: {
    integration_type: 'xml',
    unlimited_plan: false,
    only_unlimited_plan: false,
    fields: [plan('Padrão', 1), plan('Destaque', 2), plan('Super destaque', 3), yesNo('Mostrar endereço', 4)],
  },
  VivaReal: {
    integration_type: 'xml',
    unlimited_plan: false,
    only_unlimited_plan: false,
    fields: [plan('Padrão', 1), plan('Destaque', 2), yesNo('Mostrar endereço', 3)],
  },
  Imovelweb: {
    integration_type: 'api',
    unlimited_plan: false,
    only_unlimited_plan: false,
    fields: [code, plan('Simples', 2), plan('Destacado', 3), plan('Super destacado', 4)],
  },
  Wimoveis: {
    integration_type: 'api',
    unlimited_plan: false,
    only_unlimited_plan: false,
    fields: [code, plan('Simples', 2), plan('Destacado', 3)],
  },
  'Casa Mineira - OpenNavent': {
    integration_type: 'api',
    unlimited_plan: false,
    only_unlimited_plan: false,
    fields: [code, plan('Simples', 2)],
  },
  'Mercado Livre': {
    integration_type: 'api',
    unlimited_plan: false,
    only_unlimited_plan: false,
    fields: [plan('Prata', 1), plan('Ouro', 2)],
  },
  'Olho Mágico': {
    integration_type: 'api',
    unlimited_plan: true,
    only_unlimited_plan: true,
    fields: [text('Email', 1, true), choice('Posição no portal', 2)],
  },
  'Chaves na Mão': {
    integration_type: 'xml',
    unlimited_plan: true,
    only_unlimited_plan: false,
    fields: [plan('Padrão', 1), yesNo('Mostrar endereço', 2)],
  },
};

/**
 * Values in more win over the defaults. Inactive isn't derived from active here, so a source that
 * starts inactive must set both, as the second demo source does.
 */
const source = (name: string, more: Partial<StoredSource> = {}): Omit<StoredSource, 'db_id' | 'code'> => ({
  name,
  active: true,
  inactive: false,
  default: true,
  type: 'source',
  settings: null,
  ...more,
});

/** Sources that the demo's estate agency has added. One of them is inactive. */
export const demoSources = [
  source('Feirão da casa própria', { default: false }),
  source('Panfleto', { default: false, active: false, inactive: true }),
];

/** The sources that an agency starts with. Only estate agencies get portals. */
export function startingSources(accountType: string): Omit<StoredSource, 'db_id' | 'code'>[] {
  // Calls source with the name alone, because map would otherwise pass the index as the second
  // argument.
  const usual = [NO_MEDIA_SOURCE, 'Site', 'Indicação', 'Placa', 'Portal', 'Telefone', 'WhatsApp', 'Instagram'].map(
    (name) => source(name),
  );
  // A 'saas' agency ends up with 9 sources: the 8 usual ones and one of its own.
  if (accountType === 'saas') return [...usual, source('Indicação de síndico', { default: false })];
  // Any other account type gets 17: the 8 usual ones, one more and the 8 portals. Portals keep the
  // default of true from source, but it is their settings that prevent deletion.
  return [
    ...usual,
    source('Plantão de vendas', { default: false }),
    ...Object.entries(portals).map(([name, settings]) => source(name, { type: 'portal', settings })),
  ];
}
