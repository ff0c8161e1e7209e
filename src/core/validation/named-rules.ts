import { inject, Injectable } from '@angular/core';
import type { ValidationError } from '@angular/forms/signals';
import { ValidationService } from './validation.service';

export type RuleName =
  | 'cpf'
  | 'cnpj'
  | 'email'
  | 'property-code'
  | 'password'
  | 'url'
  | 'regex'
  | 'numberGreaterZero'
  | 'numberNotZero'
  | 'invalidZero'
  | 'numberGreaterOrLessZero'
  | 'dailyValue'
  | 'monthlyValue'
  | 'initialValue'
  | 'contractValue'
  | 'insuranceValue';

/** The rules that fields and form schemas name. An empty field breaks none of them; being required is a rule of its own. */
@Injectable({ providedIn: 'root' })
export class NamedRules {
  readonly #validation = inject(ValidationService);

  check(name: string, value: unknown, pattern = ''): ValidationError.WithoutFieldTree | undefined {
    if (value === null || value === undefined || value === '') return undefined;
    const text = String(value);
    const verdict = this.#verdict(name, text, value, pattern);
    return verdict.validated ? undefined : { kind: 'validateInput', ...(verdict.message && { message: verdict.message }) };
  }

  #verdict(name: string, text: string, value: unknown, pattern: string): { validated: boolean; message?: string } {
    switch (name) {
      case 'cpf':
        return { validated: this.#validation.validateCpf(text), message: 'cpf_invalid' };
      case 'cnpj':
        return { validated: this.#validation.validateCnpj(text), message: 'cnpj_invalid' };
      case 'email':
        return { validated: this.#validation.validateEmail(text.trim()), message: 'email_invalid' };
      case 'property-code':
        return { validated: !this.#validation.validatePropertyCode(text) };
      case 'password':
        return this.#validation.password(text);
      case 'url':
        return this.#validation.url(text);
      case 'regex':
        return { validated: !pattern || Array.isArray(value) || new RegExp(pattern).test(text) };
      case 'numberGreaterZero':
      case 'dailyValue':
      case 'monthlyValue':
      case 'initialValue':
      case 'contractValue':
      case 'insuranceValue':
        return { validated: Number(value) > 0, message: 'value_must_be_positive' };
      case 'numberNotZero':
      case 'numberGreaterOrLessZero':
        return { validated: Number(value) !== 0, message: 'value_must_not_be_zero' };
      default:
        return { validated: true };
    }
  }
}
