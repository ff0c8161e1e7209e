import * as ngc from '@angular/compiler-cli';
import path from 'node:path';
import ts from 'typescript';
import { PluralizeWordUtils } from '#core/language/pluralize-word-utils';
import { looksLikeKey, mergeTexts, readTexts } from '#tools/texts';

/** Functions that take keys, with the indexes of these arguments. */
const CALLS: [callee: RegExp, places: number[]][] = [
  [/\.(getTranslation|instant)$|(notices?|NoticeService\))\.(show|error)$|attempts\.refuse$/i, [0]],
  [/\.getTranslationPluralized$|dialogs\)?\.during$/i, [1]],
  [/dialogs\)?\.alert$/i, [0, 1]],
];
/** Properties that contain a key if their value looks like one. */
const PROPERTIES = /^(title|message|yes|no|label|placeholder|description)$/;
const PIPES = ['TranslatePipe', 'PluralizePipe'];

/** Stands for a part whose type doesn't list its values. */
const ANY = '…';
const COMPOSED_KEY = /^(?=.*…)[\w…]*\w[\w…]*$/;

const joined = (starts: string[], ends: string[]): string[] =>
  starts.flatMap((start) => ends.map((end) => start + end));
const plural = (text: string): string =>
  text.includes(ANY) ? ANY : PluralizeWordUtils.getCompoundWordPluralized(text);

/** The class of the pipe that a call in a template applies. */
function pipeOf({ expression: callee }: ts.CallExpression, types: ts.TypeChecker): string {
  if (!ts.isPropertyAccessExpression(callee) || callee.name.text !== 'transform') return '';
  return types.typeToString(types.getTypeAtLocation(callee.expression));
}

/** What a constant was set to, such as an `@let` of a template. */
const constantValue = (node?: ts.Node): ts.Expression | undefined =>
  node && ts.isVariableDeclaration(node) && node.parent.flags & ts.NodeFlags.Const ? node.initializer : undefined;

/** Returns a function that lists all texts that an expression can be, with "…" for unknown parts. */
export function textsBy(types: ts.TypeChecker): (node: ts.Expression) => string[] {
  const ofType = (type: ts.Type): string[] => {
    if (type.isUnion()) return type.types.flatMap(ofType);
    if (type.isStringLiteral() || type.isNumberLiteral()) return [String(type.value)];
    // `string & {}` stands for words that services may send. Unknown ones are shown without a text.
    if (type.isIntersection()) return [];
    return type.flags & (ts.TypeFlags.Undefined | ts.TypeFlags.Null) ? [] : [ANY];
  };
  return function textsOf(node): string[] {
    if (ts.isParenthesizedExpression(node) || ts.isNonNullExpression(node)) return textsOf(node.expression);
    if (ts.isConditionalExpression(node)) return [...textsOf(node.whenTrue), ...textsOf(node.whenFalse)];
    if (ts.isTemplateExpression(node))
      return node.templateSpans.reduce(
        (start, { expression, literal }) => joined(joined(start, textsOf(expression)), [literal.text]),
        [node.head.text],
      );
    if (ts.isBinaryExpression(node)) {
      const { left, operatorToken, right } = node;
      if (operatorToken.kind === ts.SyntaxKind.PlusToken) return joined(textsOf(left), textsOf(right));
      if (operatorToken.kind === ts.SyntaxKind.QuestionQuestionToken) return [...textsOf(left), ...textsOf(right)];
      if (operatorToken.kind === ts.SyntaxKind.BarBarToken)
        return [...textsOf(left).filter((text) => text), ...textsOf(right)];
    }
    if (ts.isCallExpression(node) && pipeOf(node, types) === 'PluralizePipe') {
      const keys = textsOf(node.arguments[0]!);
      return [...keys, ...keys.map(plural)];
    }
    const texts = ofType(types.getTypeAtLocation(node));
    const value = texts.includes(ANY) && constantValue(types.getSymbolAtLocation(node)?.valueDeclaration);
    return value ? textsOf(value) : texts;
  };
}

function eachNode(node: ts.Node, look: (node: ts.Node) => void): void {
  look(node);
  ts.forEachChild(node, (child) => eachNode(child, look));
}

/**
 * Finds keys without a text. The types of composed keys, such as `'lease_status_' + status`, must list the values of
 * their parts. Templates are read in the form into which the compiler translates them to check types.
 */
class KeyCheck {
  readonly faults = new Set<string>();
  readonly #known = new Set(readTexts().flatMap(Object.keys));
  readonly #types: ts.TypeChecker;
  readonly #textsOf: (node: ts.Expression) => string[];
  /** Signals whose values are translated where they are shown. */
  readonly #translated = new Set<ts.Node>();

  constructor(program: ts.Program) {
    this.#types = program.getTypeChecker();
    this.#textsOf = textsBy(this.#types);
    const files = program
      .getSourceFiles()
      .filter((file) => !file.isDeclarationFile && !/node_modules/.test(file.fileName));
    for (const file of files) eachNode(file, (node) => this.#readUse(node, isTemplate(file)));
    for (const file of files) eachNode(file, (node) => this.#readSignal(node, isTemplate(file)));
  }

  #readUse(node: ts.Node, inTemplate: boolean): void {
    if (ts.isPropertyAssignment(node) && PROPERTIES.test(node.name.getText()))
      this.#check(node.initializer, (text) => looksLikeKey(text) && text.includes('_'));
    if (!ts.isCallExpression(node) || !ts.isPropertyAccessExpression(node.expression)) return;
    if (inTemplate) {
      if (PIPES.includes(pipeOf(node, this.#types))) this.#checkKey(node.arguments[0]!);
      return;
    }
    const callee = node.expression.getText().replace(/\s/g, '');
    for (const place of CALLS.find(([pattern]) => pattern.test(callee))?.[1] ?? [])
      if (node.arguments[place]) this.#checkKey(node.arguments[place]);
    if (/\.getTranslationPluralized$/.test(callee)) this.#check(node.arguments[1]!, looksLikeKey, plural);
  }

  /** Checks the first value of a translated signal, and those that it gets later. */
  #readSignal(node: ts.Node, inTemplate: boolean): void {
    let value: ts.Expression | undefined;
    if (ts.isPropertyDeclaration(node) && this.#translated.has(node))
      value = node.initializer && ts.isCallExpression(node.initializer) ? node.initializer.arguments[0] : undefined;
    else if (inTemplate && ts.isBinaryExpression(node) && node.operatorToken.kind === ts.SyntaxKind.EqualsToken) {
      const input = ts.isElementAccessExpression(node.left) ? node.left.expression : node.left;
      if (this.#isTranslated(input)) value = node.right;
    } else if (ts.isCallExpression(node) && ts.isPropertyAccessExpression(node.expression)) {
      const { expression: signal, name } = node.expression;
      if (name.text === 'set' && this.#isTranslated(signal)) value = node.arguments[0];
    }
    if (value && ts.isArrowFunction(value)) value = ts.isBlock(value.body) ? undefined : value.body;
    if (value) this.#check(value, looksLikeKey);
  }

  #declarationOf(node: ts.Node): ts.Node | undefined {
    return ts.isPropertyAccessExpression(node)
      ? this.#types.getSymbolAtLocation(node.name)?.valueDeclaration
      : undefined;
  }

  #isTranslated(node: ts.Node): boolean {
    const declaration = this.#declarationOf(node);
    return !!declaration && this.#translated.has(declaration);
  }

  #checkKey(node: ts.Expression): void {
    if (this.#check(node, looksLikeKey)) return;
    let read = node;
    while (ts.isParenthesizedExpression(read)) read = read.expression;
    const declaration = ts.isCallExpression(read) && this.#declarationOf(read.expression);
    if (declaration && ts.isPropertyDeclaration(declaration)) this.#translated.add(declaration);
  }

  /** Returns false if the expression's values aren't known. */
  #check(node: ts.Expression, isKey: (text: string) => boolean, form = (text: string): string => text): boolean {
    const texts = this.#textsOf(node).map(form);
    for (const text of texts)
      if (COMPOSED_KEY.test(text)) this.#tell(node, `give "…" in "${text}" a type that lists its values`);
      else if (!text.includes(ANY) && isKey(text) && !this.#known.has(text)) this.#tell(node, `"${text}" has no text`);
    return !texts.includes(ANY);
  }

  #tell(node: ts.Node, fault: string): void {
    const file = path.relative('.', node.getSourceFile().fileName).replace('.ngtypecheck', '');
    this.faults.add(`${file}: ${fault}`);
  }
}

const isTemplate = ({ fileName }: ts.SourceFile): boolean => fileName.includes('.ngtypecheck.');

if (import.meta.main) {
  // Types such as `KeyPart` read the merged texts.
  mergeTexts();
  const { rootNames, options } = ngc.readConfiguration('tsconfig.app.json', {
    noEmit: true,
    _enableTemplateTypeChecker: true,
  });
  const program = new ngc.NgtscProgram(rootNames, options, ngc.createCompilerHost({ options }));
  program.compiler.getTemplateTypeChecker().generateAllTypeCheckBlocks();
  const { faults } = new KeyCheck(program.compiler.getCurrentProgram());
  for (const line of [...faults].sort()) console.error(line);
  process.exitCode = faults.size ? 1 : 0;
}
