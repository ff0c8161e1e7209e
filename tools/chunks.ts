import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { rolldown } from 'rolldown';

/** One request less is worth so many bytes of code that a screen doesn't need. */
const REQUEST = 1500;
/** The sign-in, home and the menu count for so many other screens: everybody waits for them. */
const FIRST = 20;

/** A file of the build. */
interface Chunk {
  name: string;
  code: string;
  /** The files that it can't run without. */
  needs: string[];
}

/** Files that become one. */
interface Group {
  chunks: Chunk[];
  size: number;
  /** The screens and blocks that load it. */
  users: Set<string>;
  needs: Set<Group>;
  /** The product asks for this very file. */
  alone: boolean;
}

const NEEDED = /(?:from|import)\s*["'`]\.\/([\w-]+\.js)["'`]/g;
const ASKED_FOR = /import\(["'`]\.\/([\w-]+\.js)["'`]\)/g;

const namesIn = (code: string, pattern: RegExp): string[] => [
  ...new Set([...code.matchAll(pattern)].map(([, name]) => name!)),
];

/**
 * The compiler writes a file for every set of screens that share something: one screen needed up to eighty of them, and
 * a browser fetches six at a time. Here small files that mostly travel together become one.
 */
export async function mergeChunks(folder: string): Promise<void> {
  const files = globSync('{main,chunk}-*.js', { cwd: folder });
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
    // Named in the first file, what is needed further down leaves with the rest instead of after it.
    const all = isDynamicEntry ? [...allFrom(fileName, (name) => written.get(name)!.imports)] : [];
    const further = all.filter((name) => name !== fileName && !imports.includes(name));
    writeFileSync(path.join(folder, fileName), [code, ...further.map((name) => `import"./${name}";`)].join('\n'));
  }
  const page = path.join(folder, 'index.html');
  const entry = [...written.values()].find(({ isEntry }) => isEntry)!;
  writeFileSync(page, readFileSync(page, 'utf8').replace(main, entry.fileName));
}

/** Each file joins the group that it travels with most, unless the two would then need each other in a circle. */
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
  /** The bytes that these users would load though they didn't before. */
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
      // Whoever loads one of them loads the other too, with all that it needs.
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
  // What most screens need comes first, and gathers the rest around it.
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
