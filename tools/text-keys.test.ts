import { literalKeys } from '#tools/text-keys';

const HINT = `@Component({ selector: 'a-hint', templateUrl: './hint.html' }) class Hint {}`;

function keysOf(template: string, code = ''): string[] {
  return literalKeys({
    'src/hint.ts': HINT,
    'src/hint.html': '{{ message() | translate }}',
    'src/page.ts': `@Component({ template: \`${template}\` }) class Page { ${code} }`,
  }).map(({ key }) => key);
}

test.each([
  [`{{ 'one' | translate: { name: 'no_key' } }}`, ['one']],
  [`@if (a) { <b [title]="(kind === 'no_key' ? 'one' : (b ?? 'two')) | translate"></b> }`, ['one', 'two']],
  [`@let name = 'one' | pluralize: count | translate;`, ['one']],
  [`{{ 'start_' + kind | translate }} {{ nameOf('no_key') | translate }}`, []],
  [`<a-hint message="one" icon="no_key" /> <a-hint [message]="a ? 'two' : 'A sentence.'" />`, ['one', 'two']],
])('the keys of the template %s', (template, keys) => expect(keysOf(template)).toEqual(keys));

test.each([
  [`a() { this.#notices.error(gone ? 'one' : 'two'); console.error('no_key'); }`, ['one', 'two']],
  [`a() { this.#dialogs.confirm({ title: 'the_first', icon: 'no_key' }); }`, ['the_first']],
  [`failure = signal('one'); a() { this.failure.set('two'); this.other.set('no_key'); }`, ['one', 'two']],
])('the keys of the code %s', (code, keys) => expect(keysOf('{{ failure() | translate }}', code)).toEqual(keys));
