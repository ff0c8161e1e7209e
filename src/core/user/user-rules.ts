/** A user's level on one kind of record, from least to most access. */
export type RuleLevel = 'without_permission' | 'read' | 'read_write' | 'read_write_delete';

/** The user's access level as replies contain it. An administrator may do everything. */
export type AccessLevel = RuleLevel | 'admin' | 'true';

export const transactionTypes = ['income', 'expense', 'transference'] as const;
export type TransactionType = (typeof transactionTypes)[number];

/** The access rules of a user in an agency. */
export interface UserRules {
  admin?: boolean;
  adverts?: boolean;
  property?: Partial<Record<'own' | 'other' | 'without_link', RuleLevel>> &
    Partial<Record<'hide_property_address' | 'hide_property_owner' | 'pending', boolean>>;
  contact?: Partial<Record<'own' | 'without_link' | 'other' | 'other_private', RuleLevel>>;
  lead?: Partial<Record<'own' | 'without_link' | 'other', RuleLevel>>;
  calendar?: Partial<Record<'own' | 'other', RuleLevel>>;
  deal?: Partial<Record<'own' | 'other' | 'commission', RuleLevel>>;
  document?: Partial<Record<'own' | 'other', RuleLevel>>;
  analysis?: Partial<Record<'own' | 'other', RuleLevel>>;
  reserve?: {
    own?: RuleLevel;
    extend_limit?: number;
    new_reserve_after?: number;
    time_limit?: number;
    max_reserves_active?: number;
  };
  lease?: { lease_management?: RuleLevel };
  finances?: { finances?: RuleLevel; transaction_type?: TransactionType[]; accounts_and_banks?: RuleLevel };
  deal_rotation?: { other?: RuleLevel };
  site?: Partial<Record<'contents' | 'pages' | 'settings' | 'popups' | 'menus', RuleLevel>>;
}

/** The rule that a menu entry names by area and right. Undefined means no access. */
export function ruleLevel(rules: UserRules, reference: string, permission: string): unknown {
  const area = (rules as Record<string, unknown>)[reference];
  return area !== null && typeof area === 'object' ? (area as Record<string, unknown>)[permission] : undefined;
}

/** The transaction types that the user may see. No rule, an empty one and "all" allow every type. */
export function readableTypes({ admin, finances }: UserRules): readonly TransactionType[] {
  const rule: readonly string[] = finances?.transaction_type ?? [];
  return admin || !rule.length || rule.includes('all')
    ? transactionTypes
    : transactionTypes.filter((type) => rule.includes(type));
}
