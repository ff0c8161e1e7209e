/** A pattern given as a text holds in any letter case and anywhere in the value; forms hand over ready ones. */
export function toPatterns(pattern: unknown): readonly RegExp[] {
  if (Array.isArray(pattern)) return pattern as RegExp[];
  return pattern ? [new RegExp(String(pattern), 'i')] : [];
}
