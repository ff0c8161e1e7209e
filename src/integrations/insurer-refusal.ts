/** Why the insurer didn't register an agency: the field and the message. */
export interface InsurerRefusal {
  field: string;
  user: string;
}

const INSURER = 'Migra Seguros: ';

export function insurerMessage({ field, user }: InsurerRefusal): `${typeof INSURER}${string}` {
  return `${INSURER}${field}: ${user}`;
}

/** Reads the refusal from the message of a failed save; undefined for other messages. */
export function insurerRefusal(message: string): InsurerRefusal | undefined {
  if (!message.startsWith(INSURER)) return undefined;
  const [field = '', ...rest] = message.slice(INSURER.length).split(': ');
  return { field, user: rest.join(': ') };
}
