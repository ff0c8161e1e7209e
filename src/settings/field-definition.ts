import type { CustomField, FieldConfiguration } from '#core/fields/custom-field';
import { fill } from '#core/utils/fill';

/** The kinds of records that can have custom fields. */
export const CustomFieldsTab = {
  deals_and_cards: 'deals_and_cards',
  properties: 'properties',
  persons_and_leads: 'persons_and_leads',
  organizations: 'organizations',
} as const;
export type CustomFieldsTab = keyof typeof CustomFieldsTab;

/** A field's definition in the settings, with all properties filled in. */
export interface FieldDefinition extends Required<
  Omit<CustomField, 'value' | 'pipelines_groups_key' | 'configuration'>
> {
  /** Null until the field is stored. */
  db_id: number | null;
  /** Null until the user chooses. */
  pipelines_groups_key: string[] | null;
  configuration: FieldConfiguration & {
    mask: string;
    multiple: boolean;
    values: string[];
    validate: string;
    showingroup: boolean;
  };
}

export type DefinitionGroups = Record<string, FieldDefinition[][]>;

export interface FieldGroupOption {
  name: string;
  reference: number;
}

/** The groups that new fields can belong to. The first one is preselected. */
export const fieldGroupOptions: Record<CustomFieldsTab, readonly FieldGroupOption[]> = {
  deals_and_cards: [{ name: 'other_information', reference: 1 }],
  persons_and_leads: [
    { name: 'group_contact', reference: 1 },
    { name: 'group_personal', reference: 2 },
  ],
  organizations: [
    { name: 'group_contact', reference: 1 },
    { name: 'group_company_data', reference: 2 },
  ],
  properties: [
    { name: 'other_information', reference: 4 },
    { name: 'additional_values', reference: 2 },
  ],
};

/** The first free position after the group's fields. */
export function nextPosition(groups: DefinitionGroups, group: string): number {
  return Math.max(0, ...(groups[group] ?? []).flat().map((field) => field.position ?? 0)) + 1;
}

/** A new field at the end of the preselected group. */
export function newFieldDefinition(tab: CustomFieldsTab, groups: DefinitionGroups = {}): FieldDefinition {
  const [group] = fieldGroupOptions[tab];
  return {
    db_id: null,
    field_id: '',
    name: '',
    active: true,
    required: false,
    default: false,
    show_on_website: false,
    position: nextPosition(groups, group!.name),
    group_name: group!.name,
    group_position: group!.reference,
    pipelines_groups: [],
    pipelines_groups_key: null,
    configuration: {
      type: 'Input',
      typevalue: '',
      mask: '',
      multiple: false,
      values: [],
      validate: '',
      showingroup: true,
    },
  };
}

/** A stored definition with all properties filled in, for the form. */
export function fillFieldDefinition(
  field: Omit<CustomField, 'pipelines_groups_key'> & Partial<Pick<FieldDefinition, 'db_id' | 'pipelines_groups_key'>>,
  tab: CustomFieldsTab,
): FieldDefinition {
  const empty = newFieldDefinition(tab);
  const { value: _, ...stored } = field;
  return {
    ...fill(empty, stored),
    pipelines_groups_key: field.pipelines_groups?.map((group) => group.db_id) ?? field.pipelines_groups_key ?? null,
    configuration: {
      ...fill(empty.configuration, field.configuration),
      showingroup: !!(field.configuration.showingroup ?? true),
    },
  };
}
