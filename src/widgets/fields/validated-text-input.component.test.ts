import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { ValidatedTextInputComponent } from './validated-text-input.component';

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
  element.querySelector('input')!.focus();
  expect(await warns()).toBe(false);
});
