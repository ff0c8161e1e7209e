/*
 * Checks which texts an expression can be, by type-checking each expression in a small program
 * held in memory. The declarations come first and the expression in parentheses last, where it is
 * picked out again. The expected lists keep order and duplicates.
 */
import ts from 'typescript';
import { textsBy } from '#tools/text-keys';

/**
 * Adding to a string gives the type string, so the values of "ending" are found only through its
 * const initializer.
 */
const DECLARED = `
declare const status: 'open' | 'paid'; declare const place: 1 | 2; declare const wanted: 'one' | undefined;
declare const word: string; declare const isOpen: boolean; declare const sent: 'new' | (string & {});
const ending = '_' + status;
`;

function textsOf(expression: string): string[] {
  const file = ts.createSourceFile('a.ts', `${DECLARED}(${expression});`, ts.ScriptTarget.Latest, true);
  const host: ts.CompilerHost = {
    ...ts.createCompilerHost({}),
    // No other file is served, so the program must go without the standard library.
    getSourceFile: (name) => (name === 'a.ts' ? file : undefined),
  };
  const types = ts.createProgram(['a.ts'], { noLib: true, strict: true }, host).getTypeChecker();
  return textsBy(types)((file.statements.at(-1) as ts.ExpressionStatement).expression);
}

test.each<[string, string[]]>([
  [`'one'`, ['one']],
  [`status`, ['open', 'paid']],
  [`'invoice_' + status`, ['invoice_open', 'invoice_paid']],
  ['`month_${place}_${status}`', ['month_1_open', 'month_1_paid', 'month_2_open', 'month_2_paid']],
  [`isOpen ? 'one' : (wanted ?? 'two')`, ['one', 'one', 'two']],
  [`('' || 'one') + '_ago'`, ['one_ago']],
  [`'invoice_' + word`, ['invoice_…']],
  [`'invoice_' + sent`, ['invoice_new']],
  [`'invoice' + ending`, ['invoice_open', 'invoice_paid']],
  [`wanted ?? word`, ['one', '…']],
])('%s can be %j', (expression, texts) => expect(textsOf(expression)).toEqual(texts));
