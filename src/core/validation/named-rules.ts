import { inject, Injectable } from '@angular/core';
import type { ValidationError } from '@angular/forms/signals';
import { EMAIL_PATTERN, fitsField } from '#core/agency/field-pattern';
import { parseNumber } from '#core/masks/number-format';
import { ValidationService, type Verdict } from './validation.service';

/**
 * The rules that fields name in `validation`: "cpf", "cnpj", "email", "property-code", "password", "url", "regex",
 * "numberGreaterZero", "numberNotZero" and those of the money fields. An empty value is always valid; whether it is
 * required is a separate rule.
 */
@Injectable({ providedIn: 'root' })
export class NamedRules {
  readonly #validation = inject(ValidationService);

  /** The error of a value, for a field or a form's schema. */
  check(name: string, value: unknown, pattern = ''): ValidationError.WithoutFieldTree | undefined {
    const { validated, message } = this.verdict(name, value, pattern);
    return validated ? undefined : { kind: 'validateInput', ...(message && { message }) };
  }

  /** Like `check`, but also returns the message of a valid value, such as a strong password. */
  verdict(name: string, value: unknown, pattern = ''): Verdict {
    if (!name || value === null || value === undefined || value === '') return passesIf(true);
    const text = String(value);
    switch (name) {
      case 'cpf':
        return passesIf(this.#validation.validateCpf(text), 'cpf_invalid');
      case 'cnpj':
        return passesIf(this.#validation.validateCnpj(text), 'cnpj_invalid');
      case 'email':
        return passesIf(this.#validation.validateEmail(text.trim()), 'email_invalid');
      case 'property-code':
        return passesIf(!this.#validation.validatePropertyCode(text), 'property_code_invalid');
      case 'password':
        return this.#validation.password(text);
      case 'url':
        return this.#validation.url(text);
      case 'regex':
        return passesIf(Array.isArray(value) || matches(pattern, text));
      case 'numberGreaterZero':
        // The sign of a text doesn't count.
        return passesIf(
          (numberOf(typeof value === 'number' ? value : text.replace(/[-\u2212]/g, '')) ?? 0) > 0,
          'value_must_be_positive',
        );
      case 'dailyValue':
      case 'monthlyValue':
      case 'initialValue':
      case 'contractValue':
      case 'insuranceValue':
        return passesIf((numberOf(value) ?? 0) > 0, 'value_must_be_positive');
      case 'numberNotZero':
      case 'numberGreaterOrLessZero':
        return passesIf(numberOf(value) !== 0, 'value_must_not_be_zero');
      default:
        return passesIf(true);
    }
  }
}

/** Whether the pattern matches a part of the text. An invalid pattern accepts every text. */
function matches(pattern: string, text: string): boolean {
  if (!pattern || pattern === EMAIL_PATTERN) return fitsField(pattern, text);
  try {
    return new RegExp(pattern).test(text);
  } catch {
    return true;
  }
}

function passesIf(validated: boolean, fault = ''): Verdict {
  return { validated, message: validated ? '' : fault };
}

function numberOf(value: unknown): number | null {
  return typeof value === 'number' ? value : parseNumber(String(value), { thousands: '.' });
}
