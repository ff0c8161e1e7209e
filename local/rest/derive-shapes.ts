/*
 * Turns the type arguments of route registrations into data that can check request bodies at run
 * time. The whole module runs once from top to bottom: it compiles the server's sources, visits
 * the calls in them, and has `keepShapes` write the result. `visit` finds the calls and their
 * names, `placeOf` turns types into numbered shapes, and `kindOf` sorts single types. They share
 * `shapes`, `seen` and `places`, which have to exist before the first visit.
 */
import path from 'node:path';
import ts from 'typescript';
import { keepShapes, type Shape, type Shapes } from './kept-shapes.ts';

/** The functions whose type argument describes input from clients, with the argument that names the shape. */
const NAMED_BY = new Map(Object.entries({ post: 0, public: 1, shapeOf: 0 }));
const ANYTHING = ts.TypeFlags.Any | ts.TypeFlags.Unknown | ts.TypeFlags.TypeParameter;
/**
 * The parent directory with forward slashes, because the compiler's file names have them on all
 * platforms and are compared with this prefix below.
 */
const LOCAL = path.dirname(import.meta.dirname).replaceAll(path.sep, '/');

/** Reads only our own sources, because bodies use no library types and reading those would take seconds. */
function readProgram(): ts.Program {
  // Without `strict`, null and undefined would vanish from unions, and `string | null` would get
  // the same kinds as `string`.
  const options = { strict: true, module: ts.ModuleKind.Preserve, lib: ['lib.es5.d.ts'], types: [] };
  const host = ts.createCompilerHost(options);
  host.jsDocParsingMode = ts.JSDocParsingMode.ParseNone;
  const cache = ts.createModuleResolutionCache(import.meta.dirname, (name) => name, options);
  // Only imports that start with "#" or "." are resolved. Types from packages therefore become
  // `any`, and a field of such a type gets the kind "any".
  host.resolveModuleNameLiterals = (names, from) =>
    names.map(({ text }) =>
      /^[#.]/.test(text) ? ts.resolveModuleName(text, from, options, host, cache) : { resolvedModule: undefined },
    );
  return ts.createProgram([`${LOCAL}/server.ts`], options, host);
}

const program = readProgram();
const checker = program.getTypeChecker();
const shapes: Shapes = { names: {}, all: [] };
/**
 * A type's position in this list is its number in the keys of `places`, which lead to indexes in
 * `shapes.all`.
 */
const seen: ts.Type[] = [];
const places = new Map<string, number>();

const membersOf = (type: ts.Type): ts.Type[] => (type.isUnion() ? type.types : [type]);

function kindOf(type: ts.Type): Shape['kinds'][number] | undefined {
  // Count `string & {}` as a string.
  const is = (flags: ts.TypeFlags): boolean =>
    (type.isIntersection() ? type.types : [type]).some((part) => part.flags & flags);
  if (is(ANYTHING)) return 'any';
  if (is(ts.TypeFlags.StringLike)) return 'string';
  if (is(ts.TypeFlags.NumberLike)) return 'number';
  if (is(ts.TypeFlags.BooleanLike)) return 'boolean';
  if (is(ts.TypeFlags.Null)) return 'null';
  // Undefined has no kind of its own. Whether a field may be missing is told by `required`.
  if (is(ts.TypeFlags.Undefined)) return undefined;
  return checker.isArrayType(type) || checker.isTupleType(type) ? 'list' : 'object';
}

/** Returns the index of the shape for these types. Several object types become one shape with the fields of all. */
function placeOf(types: readonly ts.Type[]): number {
  const members = [...new Set(types.flatMap(membersOf))];
  // Two types not met before get, for example, the numbers 0 and 1 and the key "0,1". The same
  // types in the same order find their shape again.
  const key = members.map((type) => (seen.includes(type) ? seen.indexOf(type) : seen.push(type) - 1)).join();
  if (places.has(key)) return places.get(key)!;
  const shape: Shape = { kinds: [...new Set(members.flatMap((type) => kindOf(type) ?? []))] };
  // Types can be recursive, so store the index before reading the fields.
  places.set(key, shapes.all.push(shape) - 1);
  if (members.some((type) => checker.isTypeAssignableTo(checker.getStringLiteralType(''), type))) shape.blank = true;

  const [lists = [], records = []] = ['list', 'object'].map((kind) => members.filter((type) => kindOf(type) === kind));
  const others = records.flatMap((type) => checker.getIndexInfosOfType(type).map((index) => index.type));
  // A tuple's types are merged, so the entries of `[string, number]` may each be a string or a
  // number.
  if (lists.length)
    shape.entries = placeOf(lists.flatMap((type) => checker.getTypeArguments(type as ts.TypeReference)));
  if (others.length) shape.others = placeOf(others);
  const fields = Map.groupBy(
    records.flatMap((type) => checker.getPropertiesOfType(type)),
    (field) => field.name,
  );
  for (const [name, alike] of fields) {
    (shape.fields ??= {})[name] = placeOf(alike.map((field) => checker.getTypeOfSymbol(field)));
    // For `{ a: string; b: string } | { a: number }` only `a` is required, and its shape allows
    // both kinds.
    if (alike.length === records.length && alike.every((field) => !(field.flags & ts.SymbolFlags.Optional)))
      (shape.required ??= []).push(name);
    // Read the field's declaration, because `Partial` makes all fields optional.
    const declared = (so: (said: ts.PropertySignature) => unknown): boolean =>
      alike.every((field) => field.declarations?.filter(ts.isPropertySignature).some(so));
    if (declared((said) => said.questionToken)) (shape.optional ??= []).push(name);
    // This compares the type as written in the source, so `Day | null` counts but `null | Day`
    // doesn't.
    if (declared((said) => /^Day( \| null)?$/.test(said.type?.getText() ?? ''))) (shape.days ??= []).push(name);
  }
  return places.get(key)!;
}

/** The possible values of a string expression, with "*" for parts that are only known at run time. */
function textsOf(node: ts.Expression): string[] {
  if (!ts.isTemplateExpression(node))
    return membersOf(checker.getTypeAtLocation(node)).map((type) => (type.isStringLiteral() ? type.value : '*'));
  // Combines all values of all parts: a part of the type `'a' | 'b'` in `/x/${part}/:id` gives
  // "/x/a/:id" and "/x/b/:id".
  return node.templateSpans.reduce(
    (starts, span) =>
      starts.flatMap((start) => textsOf(span.expression).map((text) => start + text + span.literal.text)),
    [node.head.text],
  );
}

function visit(node: ts.Node): void {
  ts.forEachChild(node, visit);
  if (!ts.isCallExpression(node) || !node.typeArguments || node.expression.getText() === 'app.post') return;
  const called = ts.isPropertyAccessExpression(node.expression) ? node.expression.name : node.expression;
  const naming = ts.isIdentifier(called) && node.arguments[NAMED_BY.get(called.text) ?? -1];
  if (!naming) return;
  const place = placeOf([checker.getTypeFromTypeNode(node.typeArguments[0]!)]);
  for (const name of textsOf(naming)) {
    // A name may occur repeatedly if its type leads to the same shape. A bare "*" is refused,
    // since it would name nothing.
    if (!/\w/.test(name) || (shapes.names[name] ?? place) !== place)
      throw new Error(`${naming.getText()} in ${node.getSourceFile().fileName} must be a text that names one type.`);
    shapes.names[name] = place;
  }
}

const sources = program.getSourceFiles().filter((file) => !program.isSourceFileDefaultLibrary(file));
for (const file of sources) if (file.fileName.startsWith(LOCAL)) visit(file);
// The texts include sources outside `LOCAL`, so a change to an imported type also makes the kept
// shapes outdated.
keepShapes(shapes, new Map(sources.map(({ fileName, text }) => [fileName, text])));
