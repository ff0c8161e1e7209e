import { Refusal, refuse } from '#local/refusal';
import { refuseField } from './shapes.ts';

/** Whether a key, or a part of a path with dots or slashes, would reach an object's prototype. */
export const reachesPrototype = (key: string): boolean => /(^|[./])(__proto__|constructor|prototype)($|[./])/.test(key);

/** Parses JSON from clients: bodies, parts of forms and messages of the socket. */
export function readJson(text: string): unknown {
  try {
    return JSON.parse(text, (key, value: unknown) => (reachesPrototype(key) ? refuseField(key) : value));
  } catch (error) {
    if (error instanceof Refusal) throw error;
    refuse(400, 'Invalid JSON');
  }
}
