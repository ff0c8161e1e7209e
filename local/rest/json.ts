import { Refusal, refuse } from '#local/refusal';
import { refuseField } from './shapes.ts';

/** Whether a key, or a step of a path with dots or slashes, would lead from a record to what all records share. */
export const reachesPrototype = (key: string): boolean => /(^|[./])(__proto__|constructor|prototype)($|[./])/.test(key);

/** Every JSON text from outside is read here: bodies, parts of forms, messages on the socket. */
export function readJson(text: string): unknown {
  try {
    return JSON.parse(text, (key, value: unknown) => (reachesPrototype(key) ? refuseField(key) : value));
  } catch (error) {
    if (error instanceof Refusal) throw error;
    refuse(400, 'Invalid JSON');
  }
}
