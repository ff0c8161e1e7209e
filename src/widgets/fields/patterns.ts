/** Turns the `pattern` input of a field into a list. A text matches anywhere in the value and ignores case. */
export function toPatterns(pattern: unknown): readonly RegExp[] {
  if (Array.isArray(pattern)) return pattern as RegExp[];
  return pattern ? [new RegExp(String(pattern), 'i')] : [];
}
