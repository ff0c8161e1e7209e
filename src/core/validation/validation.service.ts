import { Injectable } from '@angular/core';
import { isCnpj, isCpf, isEmail, isUrl } from './validation-rules';

export interface Verdict {
  validated: boolean;
  /** Translation key of the text below the field; may be empty. */
  message: string;
}

const SHORTEST_PASSWORD = 6;

/** The functions behind `NamedRules`. Messages are translation keys. */
@Injectable({ providedIn: 'root' })
export class ValidationService {
  validateCpf(text: string): boolean {
    return isCpf(text);
  }

  validateCnpj(text: string): boolean {
    return isCnpj(text);
  }

  validateEmail(text: string): boolean {
    return isEmail(text);
  }

  /** Whether the code is invalid. Codes are part of addresses, so only letters, digits, "-" and "_" are allowed. */
  validatePropertyCode(text: string): boolean {
    return !/^[\w-]+$/.test(text);
  }

  password(text: string): Verdict {
    const validated = text.length >= SHORTEST_PASSWORD;
    return { validated, message: validated ? 'password_strong_enough' : 'password_too_short' };
  }

  confirmPassword(password: string, confirmation: string): Verdict {
    const validated = password === confirmation;
    return { validated, message: validated ? '' : 'passwords_differ' };
  }

  url(text: string): Verdict {
    const validated = isUrl(text);
    return { validated, message: validated ? '' : 'url_invalid' };
  }
}
