/*
 * Guards the case where the grid is destroyed before `afterNextRender` has created its calendar,
 * so there is nothing to tear down.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { CalendarGridComponent } from './calendar-grid.component';

it('can be destroyed before its first render', () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const grid = TestBed.createComponent(CalendarGridComponent);
  expect(() => grid.destroy()).not.toThrow();
});
