import { computed, inject, type Signal } from '@angular/core';
import { Dates } from '#core/dates/dates.service';
import { TextsService } from '#core/language/texts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { inCase } from '#core/texts/text-case';
import type { Words } from './tables/finance-lines';

export interface ScreenWords extends Words {
  /** The translation of a key as a title. */
  heading: (key: string) => string;
  /** Writes "03_2026" as "Março de 2026", or short as "Mar de 2026", and "03" as "Março". Other names are translated. */
  period: (name: string, short?: boolean) => string;
  /** With two decimals and without the currency symbol. */
  amount: (value: number) => string;
  count: (value: number) => string;
}

/** Formats results in the user's language. */
export function reportWords(): Signal<ScreenWords> {
  const [texts, dates, { locale }] = [inject(TranslateUtils), inject(Dates), inject(TextsService)];
  return computed(() => {
    const amounts = new Intl.NumberFormat(locale(), { minimumFractionDigits: 2, maximumFractionDigits: 2 });
    const counts = new Intl.NumberFormat(locale());
    return {
      text: (key) => texts.translateKnown(key),
      heading: (key) => inCase(texts.translateKnown(key), 'titlecase'),
      day: (day) => dates.format(day),
      // Avoids "-0,00".
      amount: (value) => amounts.format(value || 0),
      count: (value) => counts.format(value),
      period(name, short) {
        const [, month, year] = /^(\d\d)(?:_(\d{4}))?$/.exec(name) ?? [];
        if (!month) return texts.translateKnown(name);
        const text = dates.format(`2000-${month}-01`, short ? 'MMM' : 'MMMM').replace('.', '');
        return text[0]!.toUpperCase() + text.slice(1) + (year ? ` ${texts.getTranslation('of')} ${year}` : '');
      },
    };
  });
}
