/*
 * Checks the named rules against a table of values by asking whether `check` returns undefined,
 * which stands for a pass. Which error a refused value gives isn't compared. Empty input is
 * accepted: '' passes `cpf` and null passes `numberGreaterZero`, so these rules don't make a field
 * required.
 */
import { TestBed } from '@angular/core/testing';
import { EMAIL_PATTERN } from '#core/agency/field-pattern';
import { NamedRules } from './named-rules';

describe('rules that fields name', () => {
  // In 529.982.247-25 the first weighted sum is 295, and its rest 9 gives the digit 2. The second
  // is 347, whose rest 6 gives 5, so an ending of 24 fails. A regex may match any part of the
  // text: `\d` accepts 12a, and so does the unusable pattern `(`.
  it.each<[string, unknown, boolean, string?]>([
    ['cpf', '529.982.247-25', true],
    ['cpf', '52998224725', true],
    ['cpf', '529.982.247-24', false],
    ['cpf', '111.111.111-11', false],
    ['cpf', '5299822472', false],
    ['cnpj', '11.222.333/0001-81', true],
    ['cnpj', '11222333000180', false],
    ['cnpj', '12.ABC.345/01DE-35', true],
    ['cnpj', 'CNPJ 12abc34501de35', true],
    ['cnpj', '12.ABC.345/01DE-36', false],
    ['cnpj', '12.ABC.354/01DE-35', false],
    ['cpf', '52A998B224C725', false],
    ['email', ' ana@kavori.com.br ', true],
    ['email', 'ana@kavori', false],
    ['email', 'ana@kavori..br', false],
    ['property-code', 'AP-104', true],
    ['property-code', 'AP 104/2', false],
    ['url', 'kavori.com.br/imoveis', true],
    ['url', 'kavori', false],
    ['url', 'javascript:alert(1)', false],
    ['regex', '123', true, '^\\d+$'],
    ['regex', '12a', false, '^\\d+$'],
    ['regex', '12a', true, ''],
    ['regex', '12a', true, '\\d'],
    ['regex', '12a', true, '('],
    ['regex', 'a'.repeat(60), false, EMAIL_PATTERN],
    ['numberGreaterZero', 0, false],
    ['numberGreaterZero', 'R$ 0,00', false],
    ['numberGreaterZero', 0.01, true],
    ['numberGreaterZero', -5, false],
    ['numberGreaterZero', '-5,00', true],
    ['numberNotZero', -5, true],
    ['numberNotZero', 0, false],
    ['password', '12345', false],
    ['invalidZero', 0, true],
    ['cpf', '', true],
    ['numberGreaterZero', null, true],
  ])('%s of %j', (name, value, passes, pattern) => {
    expect(TestBed.inject(NamedRules).check(name, value, pattern) === undefined).toBe(passes);
  });
});
