import { globSync, readFileSync } from 'node:fs';
import path from 'node:path';
import * as ng from '@angular/compiler';
import ts from 'typescript';
import { looksLikeKey, readTexts } from '#tools/texts';

export interface KeyUse {
  key: string;
  file: string;
}

/** Functions that take keys, with the indexes of these arguments. */
const CALLS: [callee: RegExp, places: number[]][] = [
  [/\.(getTranslation|instant)$|(notices?|NoticeService\))\.(show|error)$|attempts\.refuse$/i, [0]],
  [/\.getTranslationPluralized$|dialogs\)?\.during$/i, [1]],
  [/dialogs\)?\.alert$/i, [0, 1]],
];
/** Properties that contain a key if their value looks like one. */
const PROPERTIES = /^(title|message|yes|no|label|placeholder|description)$/;

interface Component {
  file: string;
  selector: string;
  template: string;
  source: ts.SourceFile;
}

/** The string literals that an expression in code can return. */
function literals(node: ts.Node | undefined): string[] {
  if (!node) return [];
  if (ts.isStringLiteralLike(node)) return [node.text];
  if (ts.isParenthesizedExpression(node)) return literals(node.expression);
  if (ts.isConditionalExpression(node)) return [node.whenTrue, node.whenFalse].flatMap(literals);
  if (ts.isBinaryExpression(node) && /^(\?\?|\|\|)$/.test(node.operatorToken.getText())) return literals(node.right);
  return [];
}

/** The expressions that a template's expression can return. */
function outcomes(ast: ng.AST): ng.AST[] {
  if (ast instanceof ng.ASTWithSource) return outcomes(ast.ast);
  if (ast instanceof ng.ParenthesizedExpression) return outcomes(ast.expression);
  if (ast instanceof ng.Conditional) return [ast.trueExp, ast.falseExp].flatMap(outcomes);
  if (ast instanceof ng.Binary && /^(\?\?|\|\|)$/.test(ast.operation)) return [ast.left, ast.right].flatMap(outcomes);
  return [ast];
}

const literalOf = (ast: ng.AST): string[] =>
  ast instanceof ng.LiteralPrimitive && typeof ast.value === 'string' ? [ast.value] : [];

class TemplateReader extends ng.CombinedRecursiveAstVisitor {
  readonly keys: string[] = [];
  /** The component's signals whose values the template translates. */
  readonly signals = new Set<string>();
  /** The literals passed to other components, each with "selector input". */
  readonly given: [input: string, value: string][] = [];

  override visitPipe(pipe: ng.BindingPipe, context: unknown): void {
    for (const ast of pipe.name === 'translate' || pipe.name === 'pluralize' ? outcomes(pipe.exp) : []) {
      this.keys.push(...literalOf(ast));
      const read = ast instanceof ng.Call ? ast.receiver : undefined;
      if (read instanceof ng.PropertyRead && read.receiver instanceof ng.ImplicitReceiver) this.signals.add(read.name);
    }
    super.visitPipe(pipe, context);
  }

  override visitElement(element: ng.TmplAstElement): void {
    for (const { name, value } of element.attributes) this.given.push([`${element.name} ${name}`, value]);
    for (const { name, value } of element.inputs)
      for (const literal of outcomes(value).flatMap(literalOf)) this.given.push([`${element.name} ${name}`, literal]);
    super.visitElement(element);
  }

  read(template: string, file: string): this {
    for (const node of ng.parseTemplate(template, file).nodes) node.visit(this);
    return this;
  }
}

function eachNode(node: ts.Node, look: (node: ts.Node) => void): void {
  look(node);
  ts.forEachChild(node, (child) => eachNode(child, look));
}

/** The keys that code passes to the functions in CALLS and the properties in PROPERTIES. */
function keysOfCode(source: ts.SourceFile): string[] {
  const keys: string[] = [];
  eachNode(source, (node) => {
    if (ts.isCallExpression(node) && ts.isPropertyAccessExpression(node.expression)) {
      const callee = node.expression.getText().replace(/\s/g, '');
      for (const place of CALLS.find(([pattern]) => pattern.test(callee))?.[1] ?? [])
        keys.push(...literals(node.arguments[place]).filter(looksLikeKey));
    } else if (ts.isPropertyAssignment(node) && PROPERTIES.test(node.name.getText())) {
      keys.push(...literals(node.initializer).filter((text) => looksLikeKey(text) && text.includes('_')));
    }
  });
  return keys;
}

/** The literals that are assigned to a component's translated signals. */
function keysOfSignals(source: ts.SourceFile, signals: Set<string>): string[] {
  const keys: string[] = [];
  eachNode(source, (node) => {
    if (!ts.isCallExpression(node)) return;
    const name = ts.isPropertyDeclaration(node.parent)
      ? node.parent.name.getText()
      : /^this\.(\w+)\.set$/.exec(node.expression.getText())?.[1];
    if (!name || !signals.has(name)) return;
    const [first] = node.arguments;
    keys.push(...literals(first && ts.isArrowFunction(first) ? first.body : first).filter(looksLikeKey));
  });
  return keys;
}

function componentsOf(source: ts.SourceFile, files: Record<string, string>): Component[] {
  const file = source.fileName;
  return source.statements.filter(ts.isClassDeclaration).flatMap((declaration) => {
    const call = ts.getDecorators(declaration)?.[0]?.expression;
    const options = call && ts.isCallExpression(call) ? call.arguments[0] : undefined;
    if (!options || !ts.isObjectLiteralExpression(options)) return [];
    const option = (name: string): string =>
      literals(
        options.properties.filter(ts.isPropertyAssignment).find((one) => one.name.getText() === name)?.initializer,
      )[0] ?? '';
    const beside = option('templateUrl') && path.posix.join(path.posix.dirname(file), option('templateUrl'));
    return [
      { file: beside || file, selector: option('selector'), template: files[beside] ?? option('template'), source },
    ];
  });
}

/** Finds the literal keys in code and templates. Keys that are built at run time are checked by the walks. */
export function literalKeys(files: Record<string, string>): KeyUse[] {
  const sources = Object.entries(files)
    .filter(([file]) => file.endsWith('.ts'))
    .map(([file, text]) => ts.createSourceFile(file, text, ts.ScriptTarget.Latest, true));
  const components = sources
    .flatMap((source) => componentsOf(source, files))
    .map((component) => ({ ...component, template: new TemplateReader().read(component.template, component.file) }));
  const keyInputs = new Set(
    components.flatMap(({ selector, template }) => [...template.signals].map((name) => `${selector} ${name}`)),
  );
  const uses = (file: string, keys: string[]): KeyUse[] => keys.filter(Boolean).map((key) => ({ key, file }));
  return [
    ...sources.flatMap((source) => uses(source.fileName, keysOfCode(source))),
    ...components.flatMap(({ file, source, template: { keys, signals, given } }) => [
      ...uses(file, keys),
      ...uses(
        file,
        given.flatMap(([input, value]) => (keyInputs.has(input) && looksLikeKey(value) ? value : [])),
      ),
      ...uses(source.fileName, signals.size ? keysOfSignals(source, signals) : []),
    ]),
  ];
}

if (import.meta.main) {
  const names = globSync('src/**/*.{ts,html}').filter((name) => !name.endsWith('.test.ts'));
  const files = Object.fromEntries(names.map((name) => [name.replaceAll(path.sep, '/'), readFileSync(name, 'utf8')]));
  const known = new Set(readTexts().flatMap(Object.keys));
  const missing = literalKeys(files).filter(({ key }) => !known.has(key));
  for (const line of new Set(missing.map(({ key, file }) => `${file}: "${key}" has no text`))) console.error(line);
  process.exitCode = missing.length ? 1 : 0;
}
