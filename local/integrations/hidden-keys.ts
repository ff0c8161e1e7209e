import { HIDDEN_KEY } from '#integrations/integration';
import { refuse } from '#local/refusal';

type Entry = Record<string, unknown>;

/**
 * Fields, at any depth, that are never sent to clients. The number says how many last characters are shown, to tell
 * keys apart.
 */
const SECRETS: Record<string, number> = { api_key: 4, webhook_key: 4, senhaAcessoProvedor: 0, tokenAcessoProvedor: 0 };

const isEntry = (value: unknown): value is Entry => !!value && typeof value === 'object' && !Array.isArray(value);

function hidden(field: string, key: unknown): string {
  const text = String(key ?? '');
  return text && HIDDEN_KEY + text.slice(text.length - Math.min(SECRETS[field]!, text.length >> 1));
}

function mapSecrets<T extends object>(
  entry: T,
  before: unknown,
  change: (field: string, value: unknown, stored: unknown) => unknown,
): T {
  const changed = Object.entries(entry).map(([field, value]) => {
    const stored = isEntry(before) ? before[field] : undefined;
    if (Object.hasOwn(SECRETS, field)) return [field, change(field, value, stored)];
    return [field, isEntry(value) ? mapSecrets(value, stored, change) : value];
  });
  return Object.fromEntries(changed) as T;
}

/** Administrators see that there is a key, others get an empty text. */
export function withHiddenKeys<T extends object>(entry: T, admin: boolean): T {
  return mapSecrets(entry, undefined, (field, key) => (admin ? hidden(field, key) : ''));
}

/** Keeps the stored key if the client sends back its hidden form. A partly edited hidden form is refused. */
export function withKeptKeys<T extends object>(sent: T, before: object): T {
  return mapSecrets(sent, before, (field, key, stored) => {
    if (!String(key).includes(HIDDEN_KEY[0]!)) return key;
    if (key === hidden(field, stored)) return stored;
    return refuse(400, field === 'api_key' ? 'apiKeyInvalid' : 'Invalid secret');
  });
}
