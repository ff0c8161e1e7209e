/*
 * Checks how the shown text and the bound value of a validated input follow each other, and when
 * the screen's warning is visible. Each test sets inputs through `setInput` and waits for
 * `whenStable` before it reads, because effects and rendering have finished only then.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { ValidatedTextInputComponent } from './validated-text-input.component';

it('keeps its text when the screen empties it, but not when the user does', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const field = TestBed.createComponent(ValidatedTextInputComponent);
  const input = (field.nativeElement as HTMLElement).querySelector('input')!;
  const holds = async (): Promise<string[]> => {
    await field.whenStable();
    return [input.value, field.componentInstance.value()];
  };
  field.componentRef.setInput('value', 'ana');
  expect(await holds()).toEqual(['ana', 'ana']);
  // `format` falls back to the last parsed text, 'ana', and the component's effect sets that text
  // again, so the model returns to 'ana' as well.
  field.componentRef.setInput('value', '');
  expect(await holds()).toEqual(['ana', 'ana']);
  input.value = '';
  // Assigning `value` from a script fires no event. This one gets '' parsed as the last text, so
  // nothing is left to restore.
  input.dispatchEvent(new Event('input'));
  expect(await holds()).toEqual(['', '']);
});

it('shows the message of the screen as a warning until the field gets the focus', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const field = TestBed.createComponent(ValidatedTextInputComponent);
  const element = field.nativeElement as HTMLElement;
  const warns = async (): Promise<boolean> => field.whenStable().then(() => element.textContent.includes('Taken'));
  field.componentRef.setInput('value', 'ana');
  field.componentRef.setInput('message', 'Taken');
  expect(await warns()).toBe(false);
  field.componentRef.setInput('showWarning', true);
  expect(await warns()).toBe(true);
  // Focus ends the warning although `showWarning` is still true.
  element.querySelector('input')!.focus();
  expect(await warns()).toBe(false);
});
