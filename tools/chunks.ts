import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { rolldown } from 'rolldown';

/** How many bytes of unneeded code a screen may load to save one request. */
const REQUEST = 1400;
/** Sign-in, home and the menu count as much as this many screens, because all users wait for them. */
const FIRST = 20;

/** A file of the build. */
interface Chunk {
  name: string;
  code: string;
  /** The files that it imports statically. */
  needs: string[];
}

/** Files that are merged into one. */
interface Group {
  chunks: Chunk[];
  size: number;
  /** The screens and blocks that load it. */
  users: Set<string>;
  needs: Set<Group>;
  /** Imported dynamically by its name, so it can't be merged into another file. */
  alone: boolean;
}

const NEEDED = /(?:from|import)\s*["'`]\.\/([\w-]+\.js)["'`]/g;
const ASKED_FOR = /import\(["'`]\.\/([\w-]+\.js)["'`]\)/g;

const namesIn = (code: string, pattern: RegExp): string[] => [
  ...new Set([...code.matchAll(pattern)].map(([, name]) => name!)),
];

/**
 * The compiler writes a file for each set of screens that share code. A screen would need up to eighty of them, and
 * browsers load only six at a time. This merges small files that are mostly loaded together.
 */
export async function mergeChunks(folder: string): Promise<void> {
  const files = globSync('{main,chunk}-*.js', { cwd: folder }).sort();
  const chunks = new Map(
    files.map((name) => {
      const code = readFileSync(path.join(folder, name), 'utf8');
      return [name, { name, code, needs: namesIn(code, NEEDED) }];
    }),
  );
  const main = files.find((name) => name.startsWith('main-'))!;
  const groups = groupChunks(chunks, main);
  const names = new Map([...new Set(groups.values())].map((group, index) => [group, `chunk${index}`]));
  const bundle = await rolldown({
    input: main,
    preserveEntrySignatures: 'allow-extension',
    plugins: [
      {
        name: 'built-files',
        resolveId: (asked) => {
          const name = asked.replace('./', '');
          return chunks.has(name) ? name : { id: asked, external: true };
        },
        load: (name) => chunks.get(name)?.code,
      },
    ],
  });
  const { output } = await bundle.generate({
    minify: { mangle: false, compress: false },
    codeSplitting: {
      includeDependenciesRecursively: false,
      groups: [
        {
          debugName: 'travelling together',
          name: (name) => {
            const group = groups.get(name);
            return group && !group.alone ? names.get(group)! : null;
          },
        },
      ],
    },
    entryFileNames: 'main-[hash].js',
    chunkFileNames: 'chunk-[hash].js',
  });
  await bundle.close();
  for (const name of files) rmSync(path.join(folder, name));
  const written = new Map(output.flatMap((file) => (file.type === 'chunk' ? [[file.fileName, file]] : [])));
  for (const { fileName, code, imports, isDynamicEntry } of written.values()) {
    // Also import indirect dependencies, so that the browser requests them at once instead of one after the other.
    const all = isDynamicEntry ? [...allFrom(fileName, (name) => written.get(name)!.imports)] : [];
    const further = all.filter((name) => name !== fileName && !imports.includes(name));
    writeFileSync(path.join(folder, fileName), [code, ...further.map((name) => `import"./${name}";`)].join('\n'));
  }
  const page = path.join(folder, 'index.html');
  const entry = [...written.values()].find(({ isEntry }) => isEntry)!;
  writeFileSync(page, readFileSync(page, 'utf8').replace(main, entry.fileName));
}

/** Adds each file to the group that it is most often loaded with, unless that would make a circular import. */
function groupChunks(chunks: Map<string, Chunk>, main: string): Map<string, Group> {
  const all = [...chunks.values()];
  const asked = [...new Set(all.flatMap(({ code }) => namesIn(code, ASKED_FOR)))];
  const users = new Map(all.map(({ name }) => [name, new Set<string>()]));
  for (const user of asked)
    for (const name of allFrom(user, (one) => chunks.get(one)!.needs)) users.get(name)!.add(user);

  const first = new Set(namesIn(chunks.get(main)!.code, ASKED_FOR));
  const weigh = (some: Iterable<string>): number => {
    let sum = 0;
    for (const user of some) sum += first.has(user) ? FIRST : 1;
    return sum;
  };
  /** How many more bytes these screens would load. */
  const unneeded = (among: Iterable<Group>, by: Set<string>): number => {
    let sum = 0;
    for (const group of among) sum += group.size * weigh([...by].filter((user) => !group.users.has(user)));
    return sum;
  };

  const groups = new Map<string, Group>();
  const place = (chunk: Chunk): void => {
    if (groups.has(chunk.name)) return;
    const needed = chunk.needs.map((name) => chunks.get(name)!);
    needed.forEach(place);
    const needs = new Set(needed.map(({ name }) => groups.get(name)!));
    const own = users.get(chunk.name)!;
    const size = gzipSync(chunk.code).length;
    const alone = chunk.name === main || asked.includes(chunk.name);
    const below = new Set([...needs].flatMap((one) => [...allBelow(one)]));
    let group: Group | undefined;
    let most = 0;
    for (const other of alone ? [] : new Set(groups.values())) {
      const together = weigh([...own].filter((user) => other.users.has(user)));
      if (other.alone || REQUEST * together <= most) continue;
      // Screens that load one of them would also load the other with its dependencies.
      const joined = allBelow(other);
      if ([...below].some((one) => one !== other && allBelow(one).has(other))) continue;
      const gain =
        REQUEST * together -
        size * (weigh(other.users) - together) -
        unneeded(below, other.users) -
        unneeded(joined, own);
      if (gain > most) [group, most] = [other, gain];
    }
    group ??= { chunks: [], size: 0, users: new Set(), needs: new Set(), alone };
    group.chunks.push(chunk);
    group.size += size;
    group.needs = new Set([...group.needs, ...needs]);
    group.needs.delete(group);
    const loading = [...group.users, ...own];
    for (const one of allBelow(group)) one.users = new Set([...one.users, ...loading]);
    groups.set(chunk.name, group);
  };
  // Start with the files that most screens need, so that the others join them.
  all.sort((a, b) => users.get(b.name)!.size - users.get(a.name)!.size).forEach(place);
  return groups;
}

function allFrom<T>(start: T, next: (one: T) => Iterable<T>, found = new Set<T>()): Set<T> {
  if (found.has(start)) return found;
  found.add(start);
  for (const one of next(start)) allFrom(one, next, found);
  return found;
}

const allBelow = (group: Group): Set<Group> => allFrom(group, ({ needs }) => needs);
