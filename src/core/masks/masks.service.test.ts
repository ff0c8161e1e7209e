/*
 * Checks that formatted amounts and dates become plain numbers and ISO texts, and that numbers and
 * unreadable dates pass unchanged.
 */
import { TestBed } from '@angular/core/testing';
import { writeChoice } from '#core/choices/local-choices';
import { agencyCurrency } from '#core/choices/shared-choices';
import { MasksService } from './masks.service';

describe('MasksService', () => {
  it('reads amounts and leaves numbers as they are', () => {
    // The separators follow the agency's currency, so it is set before an amount is read.
    writeChoice(agencyCurrency, 'BRL');
    const masks = TestBed.inject(MasksService);
    expect(masks.unmaskCurrency('R$ 1.234,56')).toBe(1234.56);
    expect(masks.unmaskCurrency(1234.56)).toBe(1234.56);
    // This parser has no limit on decimals, so the third one survives.
    expect(masks.unmaskFloatFormat('0,033')).toBe(0.033);
    expect(masks.unmaskFloatFormat('')).toBe(0);
    expect(masks.maskFloatFormat('7.5')).toBe('7,50');
  });

  // A date without a time gets midnight without a zone, which `new Date` reads as local time. It
  // would read a bare `2026-03-01` as midnight in UTC, which is still the previous day in America.
  it.each([
    ['2026-03-01', '2026-03-01T00:00:00'],
    ['2026-03-01 10:30:00', '2026-03-01T10:30:00'],
    ['2026-03-01T10:30:00Z', '2026-03-01T10:30:00Z'],
    ['01/03/2026', '2026-03-01T00:00:00'],
    ['2026/03/01', '2026-03-01T00:00:00'],
    ['soon', 'soon'],
  ])('converts %j to ISO format', (text, iso) => {
    expect(TestBed.inject(MasksService).dateStringToDateIso(text)).toBe(iso);
  });
});
