import { type Day, readDay } from '#core/dates/day';
import { refuse } from '#local/refusal';

/** What a calculation or a partner is asked with: fields of many forms, each read where it is needed. */
export type Asked = Record<string, unknown>;

export const numberIn = (body: Asked, field: string): number => Number(body[field]) || 0;
export const dayIn = (body: Asked, field: string): Day =>
  readDay(String(body[field] ?? '')) ?? refuse(400, `Params '${field}' is required`);
