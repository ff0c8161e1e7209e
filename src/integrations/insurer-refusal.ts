/** Why the insurer didn't register an agency: the field, and what it says about it. */
export interface InsurerRefusal {
  field: string;
  user: string;
}

const INSURER = 'Migra Seguros: ';

export function insurerMessage({ field, user }: InsurerRefusal): `${typeof INSURER}${string}` {
  return `${INSURER}${field}: ${user}`;
}

/** Reads the refusal from a failed save's message; any other message is none. */
export function insurerRefusal(message: string): InsurerRefusal | undefined {
  if (!message.startsWith(INSURER)) return undefined;
  const [field = '', ...rest] = message.slice(INSURER.length).split(': ');
  return { field, user: rest.join(': ') };
}
