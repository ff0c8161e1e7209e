import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { rolldown } from 'rolldown';
import { allFrom, groupChunks } from '#tools/chunk-groups';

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
      return [name, { name, code, needs: namesIn(code, NEEDED), asksFor: namesIn(code, ASKED_FOR) }];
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
