/*
 * Checks that the masks built by `fieldMask` turn typed or pasted text into plain values and show
 * those values as formatted text. `maskOf` sets the currency and language, then builds a mask for
 * them. The table covers Brazilian formats, and its rows with a value also pass through
 * `guideOptions`, so that the typing guide has to agree with `read` and `show`. Separate tests
 * cover other currencies, English, and stored texts without a readable value.
 */
import { TestBed } from '@angular/core/testing';
import { maskitoTransform } from '@maskito/core';
import { writeChoice } from '#core/choices/local-choices';
import { agencyCurrency, userLanguage } from '#core/choices/shared-choices';
import { MasksService } from '#core/masks/masks.service';
import { type FieldMask, fieldMask } from './field-masks';
import { guideOptions } from './mask-guide';

/**
 * Writes both choices before it calls `fieldMask`, because a mask takes its separators when it is
 * built and keeps them. The name must be a known one, since others give undefined.
 */
function maskOf(name: string, currency = 'BRL', language = 'pt-BR'): FieldMask {
  writeChoice(agencyCurrency, currency);
  writeChoice(userLanguage, language);
  return fieldMask(name, TestBed.inject(MasksService))!;
}

describe('masks of fields', () => {
  it.each<[string, string, string | number | null, string]>([
    ['currency', 'R$ 1.234,56', 1234.56, '1.234,56'],
    ['currency', '1.234', 1234, '1.234,00'],
    ['currency', '-10', 10, '10,00'],
    ['currencyNegative', '-10', -10, '-10,00'],
    ['percentage', '7.5%', 7.5, '7,5'],
    ['percentageDay', '0,0333', 0.0333, '0,0333'],
    ['propertyArea', '1.250,5 m²', 1250.5, '1.250,5'],
    ['number', '12', 12, '12'],
    ['integer', '12.000', 12000, '12000'],
    ['integer', '2,5', 2.5, '2,5'],
    ['numberText', '12.000', 12000, '12000'],
    ['numberText', '12.345-6', '12.345-6', '12.345-6'],
    ['numberText', '007', '007', '007'],
    ['numberText', '12345678901234567890', '12345678901234567890', '12345678901234567890'],
    ['numberText', '2,5', null, ''],
    ['decimal', '12.000', 12000, '12.000'],
    ['decimal', '-7,125', -7.125, '-7,125'],
    ['decimal', '7.5', 7.5, '7,5'],
    ['cpf', 'CPF: 529.982.247-25', '52998224725', '529.982.247-25'],
    ['cnpj', '11222333000181', '11222333000181', '11.222.333/0001-81'],
    ['cnpj', 'CNPJ: 12.abc.345/01de-35', '12ABC34501DE35', '12.ABC.345/01DE-35'],
    ['cpfCnpj', '12abc34501de35', '12ABC34501DE35', '12.ABC.345/01DE-35'],
    ['cpfCnpj', 'CPF: 529.982.247-25', '52998224725', '529.982.247-25'],
    ['postalCode', '01.310-100', '01310100', '01310-100'],
    ['date', '2026-03-01', '2026-03-01', '01/03/2026'],
    ['date', '31/02/2026', null, ''],
    ['time', '21h30', '21:30', '21:30'],
    ['time', '9:30 pm', '21:30', '21:30'],
    ['time', '25:00', null, ''],
  ])('%s reads %j', (name, text, value, shown) => {
    const mask = maskOf(name);
    expect(mask.read(text)).toBe(value);
    // A refused text, such as the day "31/02/2026", has nothing to show, so its row ends here.
    if (value === null) return;
    expect(mask.show(value)).toBe(shown);
    // An autofilled text gives the same value, and a formatted one stays as it is.
    expect(mask.read(maskitoTransform(text, guideOptions(mask)))).toBe(value);
    expect(maskitoTransform(shown, guideOptions(mask))).toBe(shown);
  });

  it('formats money by currency and percentages by language', () => {
    expect(maskOf('currency', 'USD').show(1234.5)).toBe('1,234.50');
    expect(maskOf('currency', 'EUR')).toMatchObject({ prefix: '€' });
    // `show` strips trailing zeros here, whereas currency is `fixed` and keeps its cents: 1234.5
    // gives "1,234.50".
    expect(maskOf('percentage', 'BRL', 'en-US').show(7.5)).toBe('7.5');
    // `show` can be passed on without its mask, because it doesn't use `this`. Midnight and noon
    // are the edge cases: both show 12, with AM and PM.
    expect(['00:05', '12:00', '21:30'].map(maskOf('time', 'BRL', 'en-US').show)).toEqual([
      '12:05 AM',
      '12:00 PM',
      '09:30 PM',
    ]);
    expect(['12:05 am', '12 pm', '1230', '9:30 PM'].map(maskOf('time', 'BRL', 'en-US').read)).toEqual([
      '00:05',
      '12:00',
      '12:30',
      '21:30',
    ]);
  });

  it("shows stored texts unchanged that don't fit the mask", () => {
    // `show` looks for a day in the first ten characters, finds none and returns the whole text.
    expect(maskOf('date').show('em breve')).toBe('em breve');
    expect(maskOf('currency').show('a combinar')).toBe('a combinar');
  });
});
