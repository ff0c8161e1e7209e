/*
 * Checks which dates the pickers pass to their popovers, and what they emit and store afterwards.
 * Most tests create a picker and replace `Navigation` with a mock, whose `openPopover` both
 * records the parameters and plays the user's answer. The first group repeats its tests in three
 * time zones, which must be set before a test creates its dates. The rest covers the popover's own
 * buttons, the limits on days, the dials of the clock and unfinished texts.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { writeChoice } from '#core/choices/local-choices';
import { userLanguage } from '#core/choices/shared-choices';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { availability, nearestDay } from './availability';
import { hourTicks, minuteTicks, tickAt } from './clock-dial';
import { DatePickerPopoverComponent } from './date-picker-popover.component';
import { DateTimePickerComponent } from './date-time-picker.component';
import { InputDatePickerComponent } from './input-date-picker.component';
import { InputTimePickerComponent } from './input-time-picker.component';

// One zone behind UTC, one ahead, and one with a half hour in its offset, so that mixing up UTC
// and local time shifts a day or an hour in at least one of them.
describe.each(['America/Sao_Paulo', 'Asia/Tokyo', 'Asia/Kolkata'])('the tapped date in %s', (zone) => {
  const openPopover = vi.fn();
  beforeEach(() => {
    vi.stubEnv('TZ', zone);
    openPopover.mockReset();
    TestBed.configureTestingModule({
      providers: [provideTranslateService(), { provide: Navigation, useValue: { openPopover } }],
    });
  });
  afterEach(() => {
    vi.unstubAllEnvs();
    localStorage.clear();
  });

  const dateOnly = { showHour: false, dateDefault: true, removeTimezone: true };
  // The third text is 21:00 on 28 February in São Paulo, yet a field for days must open at local
  // midnight of 1 March. In the last two rows the same text is first a time as written, then an
  // instant: without "Z" in the third column, the time is local.
  it.each([
    ['2026-03-01', dateOnly, '2026-03-01T00:00', '2026-03-01'],
    ['2026-03-01T00:00:00', dateOnly, '2026-03-01T00:00', '2026-03-01'],
    ['2026-03-01T00:00:00.000Z', dateOnly, '2026-03-01T00:00', '2026-03-01'],
    ['2028-02-29', { showHour: false }, '2028-02-29T00:00', '2028-02-29'],
    ['2026-03-01T15:00:00Z', { dateWithoutTimezone: true }, '2026-03-01T15:00', '2026-03-01T15:00:00'],
    ['2026-03-01T15:00:00Z', {}, '2026-03-01T15:00Z', '2026-03-01T15:00:00.000Z'],
  ])('opens the calendar for %s with %o', async (date, inputs, local, value) => {
    const opened = new Date(local);
    const field = TestBed.createComponent(DateTimePickerComponent);
    for (const [name, input] of Object.entries({ ...inputs, date })) field.componentRef.setInput(name, input);
    const emitted: (Date | null)[] = [];
    field.componentInstance.emitDate.subscribe((chosen) => emitted.push(chosen));
    // Answers with the date it was given, like a user who confirms without a change, so the
    // emitted date must equal the opened one.
    openPopover.mockImplementation(async (_, params: { date: Date }) => params.date);
    await field.componentInstance.openCalendar();
    expect(openPopover.mock.calls[0]![1]).toMatchObject({ date: opened });
    expect(emitted).toEqual([opened]);
    expect(field.componentInstance.value()).toBe(value);
  });

  it('a date that the screen passes in is not missing', () => {
    const field = TestBed.createComponent(DateTimePickerComponent);
    field.componentRef.setInput('required', true);
    expect(field.componentInstance.valid()).toBe(false);
    field.componentRef.setInput('date', '2026-03-01');
    expect(field.componentInstance.valid()).toBe(true);
  });

  it('a typed date keeps the hour of a visit', async () => {
    const visit = new Date('2026-03-01T18:30:00Z');
    const field = TestBed.createComponent(InputDatePickerComponent);
    field.componentRef.setInput('date', visit.toISOString());
    await field.whenStable();
    const emitted: (Date | null)[] = [];
    field.componentInstance.emitDate.subscribe((chosen) => emitted.push(chosen));
    // The calendar answers with midnight, and the field must add the visit's local time: 15:30 in
    // São Paulo, 03:30 in Tokyo. In Kolkata 18:30 UTC is itself midnight.
    openPopover.mockResolvedValue(new Date(2026, 2, 5));
    await field.componentInstance.openCalendar();
    expect(emitted).toEqual([new Date(2026, 2, 5, visit.getHours(), visit.getMinutes())]);
  });

  // In Tokyo 15:00 UTC is already 2 March, so the first row fails if the day is read from the
  // instant instead of the text.
  it.each([
    ['2026-03-01T15:00:00Z', true, '2026-03-01T21:30', '2026-03-01T21:30:00'],
    ['2028-02-29T08:00', false, '2028-02-29T21:30', undefined],
  ])('another time leaves the day of %s alone', async (text, dateWithoutTimezone, local, value) => {
    // Created here, after the test has set the time zone.
    const date = dateWithoutTimezone ? text : new Date(text);
    const field = TestBed.createComponent(InputTimePickerComponent);
    field.componentRef.setInput('date', date);
    field.componentRef.setInput('dateWithoutTimezone', dateWithoutTimezone);
    const emitted: Date[] = [];
    field.componentInstance.emitDate.subscribe((chosen) => emitted.push(chosen));
    // Returns 1 January on purpose: `openClock` may take only the 21:30 from the answer and must
    // keep the day of the field.
    openPopover.mockImplementation(
      async (_, params: { date: Date }) => new Date(params.date.getFullYear(), 0, 1, 21, 30),
    );
    await field.componentInstance.openClock();
    expect(emitted).toEqual([new Date(local)]);
    if (typeof date === 'string') expect(field.componentInstance.value()).toBe(value);
  });
});

it.each([
  ['pt-BR', true],
  ['en-US', false],
])('in %s the clock has 24 hours: %s', async (language, is24HoursView) => {
  writeChoice(userLanguage, language);
  const openPopover = vi.fn(async () => undefined);
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: Navigation, useValue: { openPopover } }],
  });
  TestBed.inject(TextsService).follow();
  const field = TestBed.createComponent(DateTimePickerComponent);
  await field.componentInstance.openTimePick();
  expect(openPopover).toHaveBeenCalledWith(
    expect.anything(),
    expect.objectContaining({ is24HoursView }),
    expect.objectContaining({ style: 'timepicker-popover' }),
  );
  // The `afterEach` above belongs to its group, so this test has to clear the storage itself, or
  // the language could carry over to the next one.
  localStorage.clear();
});

// From 2028 to 1985 is −516 months, and 29 February becomes the 28th, as 1985 is no leap year.
// With limits that day lies before the minimum, so 5 March is expected. The hour stays 9 in both
// rows.
it.each([
  [{}, new Date(1985, 1, 28, 9)],
  [{ minDate: '1985-03-05', maxDate: '2030-01-01' }, new Date(1985, 2, 5, 9)],
])('another year alone changes the date, within %j', async (limits, expected) => {
  const close = vi.fn();
  TestBed.configureTestingModule({ providers: [provideTranslateService(), { provide: Screen, useValue: { close } }] });
  const popover = TestBed.createComponent(DatePickerPopoverComponent);
  for (const [name, input] of Object.entries({ ...limits, date: new Date(2028, 1, 29, 9) }))
    popover.componentRef.setInput(name, input);
  // Opens the years, chooses one and confirms, without a click on a day. Each click needs what the
  // previous one rendered, hence the wait. An id that starts with a digit can't be written as
  // `#1985`.
  for (const button of ['.title', '[id="1985"]', '.main']) {
    await popover.whenStable();
    (popover.nativeElement as HTMLElement).querySelector<HTMLElement>(button)!.click();
  }
  expect(close).toHaveBeenCalledWith(expected);
});

it('opens no calendar for a field whose form was closed while it loaded', async () => {
  const openPopover = vi.fn();
  TestBed.configureTestingModule({
    providers: [provideTranslateService(), { provide: Navigation, useValue: { openPopover } }],
  });
  const field = TestBed.createComponent(InputDatePickerComponent);
  await field.whenStable();
  // Not awaited yet, so that the field is destroyed while `openCalendar` is still pending.
  const opening = field.componentInstance.openCalendar();
  field.destroy();
  await opening;
  expect(openPopover).not.toHaveBeenCalled();
});

it('limits the days that may be chosen', () => {
  const [minDate, maxDate] = ['2026-03-05', new Date(2026, 2, 10, 15)];
  const available = (limits: Parameters<typeof availability>[0], ...days: string[]): boolean[] =>
    days.map(availability(limits));
  // Both limits are themselves available, and the maximum counts as a whole day although it is a
  // `Date` at 15:00.
  expect(available({ minDate, maxDate }, '2026-03-04', '2026-03-05', '2026-03-10', '2026-03-11')).toEqual([
    false,
    true,
    true,
    false,
  ]);
  // A list of unavailable dates replaces the limits: 20 March is available despite the maximum.
  // Even an empty list does so, as the next check shows.
  expect(available({ minDate, maxDate, unavailableDates: [new Date(2026, 2, 6)] }, '2026-03-06', '2026-03-20')).toEqual(
    [false, true],
  );
  expect(available({ minDate, unavailableDates: [] }, '2026-03-01')).toEqual([true]);
  expect(['2001-01-01', '2026-03-06', '2030-01-01'].map((day) => nearestDay(day, { minDate, maxDate }))).toEqual([
    '2026-03-05',
    '2026-03-06',
    '2026-03-10',
  ]);
});

it('draws the dials of the clock', () => {
  expect([0, 7, 15].map((minute) => minuteTicks()[minute]!.label)).toEqual(['00', '•', '15']);
  // The hour 0 comes last, in the place that 12 has on the other dial.
  expect(hourTicks(true).map(({ value }) => value)).toEqual([...Array.from({ length: 23 }, (_, i) => i + 1), 0]);
  expect(hourTicks(false).at(-1)!.label).toBe('12');
  const [three] = minuteTicks().slice(15);
  // A point need not hit a tick exactly: this one is off by 20 and 15 and still gives minute 15.
  expect(tickAt(minuteTicks(), three!.position.left + 20, three!.position.top + 15).value).toBe(15);
});

// Each row changes only the part that the picker doesn't show. For the time picker the day moves
// from 1 to 2 March while the time stays the same, so `#given` doesn't change and the linked
// `time` isn't reset over "25:00".
it.each([
  [InputTimePickerComponent, '25:00', '2026-03-02T15:00:00.000Z'],
  [InputDatePickerComponent, '15/12', '2026-03-01T16:00:00.000Z'],
])('keeps a text without a value when the other part of the date changes', async (picker, text, date) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const field = TestBed.createComponent<InputTimePickerComponent | InputDatePickerComponent>(picker);
  field.componentRef.setInput('date', '2026-03-01T15:00:00.000Z');
  await field.whenStable();
  const input = (field.nativeElement as HTMLElement).querySelector('input')!;
  input.value = text;
  // Typing, then leaving the field. Leaving restores the old time only when the input is empty, so
  // this text must survive it too.
  for (const type of ['input', 'blur']) input.dispatchEvent(new Event(type));
  await field.whenStable();
  field.componentRef.setInput('date', date);
  await field.whenStable();
  expect(input.value).toBe(text);
});
