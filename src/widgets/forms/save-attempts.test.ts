/*
 * Checks which typed texts `hasUnresolvedText` reports, and that a date with a short year is
 * completed before a save reads it. The first test puts single fields into a bare form, the second
 * presses Enter in a lone field, and the third goes through a whole form with its save button.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from './form-frame.component';
import { hasUnresolvedText } from './save-attempts';

/**
 * The frame's id must equal the one passed to `hasUnresolvedText`, which searches the document by
 * id.
 */
@Component({
  imports: [FormFrameComponent, InputFieldComponent],
  template: `
    <form-frame id="day-form" title="" [embedded]="true" (save)="save()">
      <input-field mask="date" [(value)]="day" />
    </form-frame>
  `,
})
class DayForm {
  day: string | number | null = null;
  /**
   * Stays null when the save is held back, so a date here proves that the text was resolved first.
   */
  saved: DayForm['day'] = null;

  save(): void {
    if (!hasUnresolvedText('day-form')) this.saved = this.day;
  }
}

// Each row holds a mask, the typed text and whether it counts as unresolved. '15/12' lacks a year
// and November has no 31st, while an empty date has nothing to lose.
it.each([
  ['date', '15/12', true],
  ['date', '31/11/2026', true],
  ['date', '15/12/2026', false],
  ['date', '', false],
  ['time', '25:00', true],
  ['currencyNegative', '-', true],
  // Incomplete and invalid numbers are values. Forms decide whether to save them.
  ['cpf', '529', false],
])('finds a %s field with "%s": %s', async (mask, text, isFound) => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const field = TestBed.createComponent(InputFieldComponent);
  field.componentRef.setInput('mask', mask);
  field.componentRef.setInput('value', null);
  const form = document.createElement('form');
  form.id = 'form';
  form.append(field.nativeElement as HTMLElement);
  // The form must be in the document, or the search by id finds nothing.
  document.body.append(form);
  await field.whenStable();
  const input = form.querySelector('input')!;
  input.value = text;
  for (const type of ['input', 'blur']) input.dispatchEvent(new Event(type));
  await field.whenStable();
  expect(hasUnresolvedText('form')).toBe(isFound);
  // Disabled inputs don't count, so even the rows that were reported before must now give false.
  field.componentRef.setInput('disabled', true);
  await field.whenStable();
  expect(hasUnresolvedText('form')).toBe(false);
  // The next row uses the same id, and a leftover form would be searched as well.
  form.remove();
});

it('reads a short year before Enter saves the form', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const field = TestBed.createComponent(InputFieldComponent);
  field.componentRef.setInput('mask', 'date');
  field.componentRef.setInput('value', null);
  await field.whenStable();
  const input = (field.nativeElement as HTMLElement).querySelector('input')!;
  input.value = '15/12/26';
  input.dispatchEvent(new Event('input'));
  await field.whenStable();
  // Shows that the short year is still open here, so that it's Enter that resolves it.
  expect(input.dataset).toHaveProperty('unresolved');
  input.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  // Checked without waiting, so the value must be set while the key event is handled.
  expect(field.componentInstance.value()).toBe('2026-12-15');
  expect(input.dataset).not.toHaveProperty('unresolved');
});

// Like iPhones, the test environment leaves the field open during a click on another control.
it('reads a short year before a tap on "save" saves the form', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService(), { provide: Screen, useValue: {} }] });
  const owner = TestBed.createComponent(DayForm);
  document.body.append(owner.nativeElement as HTMLElement);
  await owner.whenStable();
  const form = owner.nativeElement as HTMLElement;
  const input = form.querySelector('input')!;
  input.focus();
  input.value = '15/12/26';
  input.dispatchEvent(new Event('input'));
  await owner.whenStable();
  form.querySelector<HTMLElement>('.main')!.click();
  expect(owner.componentInstance.saved).toBe('2026-12-15');
});
