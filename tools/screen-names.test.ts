import { globSync, readFileSync } from 'node:fs';

/** All matches of the pattern's group in the files. */
function found(files: string, pattern: RegExp): Set<string> {
  const sources = globSync(files).map((file) => readFileSync(file, 'utf8'));
  return new Set(sources.flatMap((source) => [...source.matchAll(pattern)].map((match) => match[1]!)));
}

// The compiler finds names that are registered but not declared. This test finds the opposite.
it('registers all declared screens and blocks', () => {
  const declared = found('src/**/names.ts', /^ {4}'?([\w/-]+)'?:\s+(?:Opens|Shows)\b/gm);
  const registered = found('src/**/pages.ts', /\bname: '([^']+)'/g);
  expect(declared).toContain('contacts-page');
  expect([...declared].filter((name) => !registered.has(name))).toEqual([]);
});
