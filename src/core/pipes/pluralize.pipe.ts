import { Pipe, type PipeTransform } from '@angular/core';
import { PluralizeWordUtils } from '#core/language/pluralize-word-utils';

/** The translation key for a count: `{{ 'property' | pluralize: count | translate }}`. */
@Pipe({ name: 'pluralize' })
export class PluralizePipe implements PipeTransform {
  transform(key: string | null | undefined, count?: number): string {
    if (!key) return '';
    return count === 0 || count === 1 ? key : PluralizeWordUtils.getCompoundWordPluralized(key);
  }
}
