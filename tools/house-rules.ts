import { existsSync, globSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { ESLint, Rule } from 'eslint';

/** The layers of the client, from the bottom up. Each may import only itself and the layers below. */
const LAYERS = ['platform', 'core', 'widgets', 'area', 'app'] as const;
const SHARED = new Set<string>(['platform', 'core', 'widgets', 'app']);

type Layer = (typeof LAYERS)[number];

function folderOf(file: string): string | undefined {
  return /(?:^|\/)src\/([\w-]+)\//.exec(file)?.[1];
}

const layerOf = (folder: string): Layer => (SHARED.has(folder) ? (folder as Layer) : 'area');

/** Returns why a file may not import a source, or undefined. */
function importFault(file: string, source: string): string | undefined {
  const from = folderOf(file);
  if (!from) return undefined;
  const target = source.startsWith('#')
    ? source.slice(1).split('/')[0]!
    : folderOf(path.posix.join(path.posix.dirname(file), source));
  if (!source.startsWith('#') && !source.startsWith('.')) return undefined;
  if (!target) return undefined;
  if (target === 'local' || target === 'tools') return 'The client imports nothing of the local services and tools.';
  if (target !== from && source.startsWith('.')) return `Import another folder by its name: "#${target}/…".`;
  if (LAYERS.indexOf(layerOf(target)) > LAYERS.indexOf(layerOf(from)))
    return `${from} is below ${target} and can't import it.`;
  if (layerOf(target) === 'area' && target !== from && from !== 'app' && /\.(page|modal)$/.test(source))
    return `Open ${target}'s screens by their navigation name.`;
  return undefined;
}

const imports: Rule.RuleModule = {
  create: (context) => {
    const check = (node: Rule.Node & { source?: { value?: unknown } | null }): void => {
      const file = context.filename.replaceAll(path.sep, '/');
      const fault = typeof node.source?.value === 'string' && importFault(file, node.source.value);
      if (fault) context.report({ node, message: fault });
    };
    return {
      ImportDeclaration: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
      ImportExpression: check,
    } as Rule.RuleListener;
  },
};

const known = new Map<string, string[]>();

function pathOf(source: string, file: string, root: string): string {
  if (!source.startsWith('#')) return path.join(path.dirname(file), source);
  return path.join(root, /^#(?:local|e2e|tools)\//.test(source) ? '' : 'src', source.slice(1));
}

/** The files that a file imports at its start. Type imports and dynamic imports make no circle. */
function needs(file: string, root: string): string[] {
  const before = known.get(file);
  if (before) return before;
  const text = existsSync(file) ? readFileSync(file, 'utf8') : '';
  const sources = [...text.matchAll(/^(?:import|export)\s(?!type\b)[^'";]*?from\s+'([#.][^']+)'/gm)].map(
    (match) => match[1]!,
  );
  const files = sources.map((source) => `${pathOf(source, file, root).replace(/\.ts$/, '')}.ts`);
  known.set(file, files);
  return files;
}

function findCircle(start: string, root: string): string[] | undefined {
  const seen = new Set<string>();
  const walk = (file: string, way: string[]): string[] | undefined => {
    for (const next of needs(file, root)) {
      if (next === start) return [...way, next];
      if (seen.has(next)) continue;
      seen.add(next);
      const found = walk(next, [...way, next]);
      if (found) return found;
    }
    return undefined;
  };
  return walk(start, [start]);
}

const circles: Rule.RuleModule = {
  create: (context) => ({
    Program: (node) => {
      const circle = findCircle(context.filename, context.cwd);
      if (circle)
        context.report({
          node,
          message: `These files need each other: ${circle.map((file) => path.relative(context.cwd, file)).join(' → ')}`,
        });
    },
  }),
};

const runByNode = new Set<string>();
/** Tests, and what only they use, such as "test-client.ts". */
const IN_TESTS = /\.test\.ts$|\btest-[\w-]+\.ts$/;

/** Finds the files that Node runs without a build: the services, the tools, and what they import from the client. */
function findRunByNode(root: string): void {
  const add = (file: string): void => {
    if (runByNode.has(file)) return;
    runByNode.add(file);
    for (const next of needs(file, root)) add(next);
  };
  for (const file of globSync('{local,tools}/**/*.ts', { cwd: root }))
    if (!IN_TESTS.test(file)) add(path.join(root, file));
}

/** Only a build resolves these. Node removes imports of types. */
const WITHOUT_EXTENSION =
  ':matches([importKind="value"], [exportKind="value"])[source.value=/^[.](?!.*[.](ts|json)$)/]';

const neighbors: Rule.RuleModule = {
  create: ({ cwd, filename, report }) => {
    if (!runByNode.size) findRunByNode(cwd);
    if (!runByNode.has(filename)) return {};
    return {
      [WITHOUT_EXTENSION]: (node: Rule.Node & { source: { value: string } }): void => {
        const file = path.join(path.dirname(filename), node.source.value);
        const name = path.relative(cwd, file).replace(/^src./, '');
        report({ node, message: `Import "#${name}": the services use this file, and Node runs it without a build.` });
      },
    } as Rule.RuleListener;
  },
};

/** ESLint rules for the direction and form of imports, and for circular imports. */
export const house: ESLint.Plugin = { rules: { imports, circles, neighbors } };
