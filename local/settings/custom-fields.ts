import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { Hook } from '#local/store/hook';

/** The kinds of records that can have custom fields. */
const fieldKinds = ['deals_and_cards', 'properties', 'persons_and_leads', 'organizations'] as const;
export type FieldKind = (typeof fieldKinds)[number];

export interface StoredField extends Stored, CustomField {
  tab: FieldKind;
  /** Shown in the same row as the previous field. */
  beside?: boolean;
}

interface PipelineGroup {
  db_id: string;
  name: string;
}

export interface FieldQuery {
  withInactives?: boolean;
  /** The record's values by field; missing for a new record. */
  values?: Record<string, unknown>;
  /** Leaves out the fields that belong to other pipeline groups. */
  pipelineGroup?: string;
}

const collection = openOnce<StoredField>({
  name: 'custom_field',
  columns: {
    tab: (field) => field.tab,
    field_id: (field) => field.field_id,
    active: (field) => field.active !== false,
    group_position: (field) => field.group_position ?? 0,
    group_name: (field) => field.group_name ?? '',
    position: (field) => field.position ?? 0,
  },
  orders: [['tab', 'group_position', 'group_name', 'position']],
});

/** Reads the agency's pipeline groups. Set by the deals area. */
const pipelineGroups = new Hook<(database: string) => PipelineGroup[]>();

/** Reads the field definitions of the agencies, for all areas whose records have custom fields. */
export class AgencyFields {
  readonly #services: Pick<Services, 'db'>;
  readonly #records: Collection<StoredField>;

  constructor(services: Pick<Services, 'db'>) {
    this.#services = services;
    this.#records = collection(services);
  }

  get records(): Collection<StoredField> {
    return this.#records;
  }

  /** The definitions of one kind, sorted by group. */
  list(database: string, tab: FieldKind, withInactives = false): StoredField[] {
    return this.#records.all(database, { tab, ...(!withInactives && { active: true }) }, [
      'group_position',
      'group_name',
      'position',
    ]);
  }

  find(database: string, tab: FieldKind, fieldId: string): StoredField | undefined {
    return this.#records.all(database, { tab, field_id: fieldId })[0];
  }

  /** The fields for forms and details: by group, in rows, each with its value. */
  grouped(
    database: string,
    tab: FieldKind,
    { withInactives, values = {}, pipelineGroup }: FieldQuery = {},
  ): FieldGroups {
    const known = tab === 'deals_and_cards' ? (pipelineGroups.get(this.#services)?.(database) ?? []) : [];
    const groups: FieldGroups = Object.create(null);
    for (const { tab: _tab, beside, code: _code, ...field } of this.list(database, tab, withInactives)) {
      // A field without any remaining group belongs to all deals.
      const chosen = (field.pipelines_groups_key ?? []).filter((key) => known.some((group) => group.db_id === key));
      if (pipelineGroup && chosen.length && !chosen.includes(pipelineGroup)) continue;
      const rows = (groups[field.group_name ?? ''] ??= []);
      const cell: CustomField = { ...field, value: values[field.field_id] ?? emptyValue(field) };
      if (tab === 'deals_and_cards') cell.pipelines_groups = known.filter((group) => chosen.includes(group.db_id));
      const last = rows.at(-1);
      if (beside && last) last.push(cell);
      else rows.push([cell]);
    }
    return groups;
  }

  /** The deals area sets how to read the pipeline groups that fields can belong to. */
  readPipelineGroups(read: (database: string) => PipelineGroup[]): void {
    pipelineGroups.set(this.#services, read);
  }
}

export function fieldDefinitions(services: Pick<Services, 'db'>): AgencyFields {
  return new AgencyFields(services);
}

function emptyValue({ configuration }: CustomField): unknown {
  return configuration.multiple || configuration.type === 'Checkbox' ? [] : null;
}

type Sent = CustomField & { db_id?: number | string };

/** Lets administrators manage the definitions of all four kinds. */
export function registerCustomFields(services: Services): void {
  const { api } = services;
  const definitions = fieldDefinitions(services);
  const kindOf = (value: unknown): FieldKind =>
    fieldKinds.find((kind) => kind === value) ?? refuse(400, 'Invalid request');

  api.get('/custom-fields', { admin: true }, ({ database, query }) =>
    definitions.grouped(database, kindOf(query['tab']), { withInactives: query['with_inactives'] === 'true' }),
  );
  api.post<{ custom_field: Sent; tab: string }>('/custom-fields', { admin: true }, ({ database, body }) => {
    const tab = kindOf(body.tab);
    const field = checked(definitions, database, tab, body.custom_field);
    const { db_id } = definitions.records.insert(database, { ...field, default: false, tab });
    return { db_id, field_id: field.field_id };
  });
  api.post<{ custom_field?: Sent }>('/custom-field/:id', { admin: true }, (call) => {
    const before = found(definitions, call);
    const { field_id, group_name, group_position, default: builtIn } = before;
    const field = {
      ...before,
      ...call.body.custom_field,
      field_id,
      group_name,
      group_position,
      default: builtIn,
      // Screens depend on how built-in fields are entered, so their configuration can't be changed.
      configuration: { ...before.configuration, ...(!builtIn && call.body.custom_field?.configuration) },
    } as Sent;
    definitions.records.update(
      call.database,
      before.db_id,
      checked(definitions, call.database, before.tab, field, before),
    );
    return { db_id: before.db_id, field_id };
  });
  api.delete('/custom-field/:id', { admin: true }, (call) => {
    const field = found(definitions, call);
    if (field.default) refuse(403, 'Default field can not be deleted');
    definitions.records.remove(call.database, field.db_id);
    return {};
  });
}

function found(definitions: AgencyFields, { database, params }: Pick<Call, 'database' | 'params'>): StoredField {
  return definitions.records.get(database, params['id'] ?? '') ?? refuse(404, 'Not found');
}

/** Checks a definition before it is stored. Taken identifiers and positions are refused. */
function checked(
  definitions: AgencyFields,
  database: string,
  tab: FieldKind,
  sent: Sent | undefined,
  before?: StoredField,
): CustomField {
  const { db_id: _id, value: _value, pipelines_groups: _groups, ...field } = sent ?? refuse(400, 'Invalid request');
  if (!field.field_id || !field.name || !field.position || !field.group_name || !field.configuration?.type)
    refuse(400, 'Invalid request');
  const others = definitions.list(database, tab, true).filter((other) => other.db_id !== before?.db_id);
  if (others.some((other) => other.field_id === field.field_id)) refuse(409, 'fieldIdTaken');
  const moved = field.position !== before?.position;
  if (moved && others.some((other) => other.group_name === field.group_name && other.position === field.position))
    refuse(409, 'fieldPositionTaken');
  return field;
}
