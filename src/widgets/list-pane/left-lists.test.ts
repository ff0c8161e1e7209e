/*
 * Checks what a list still has when its page opens again. Each visit creates an injector for a
 * page, takes the rows, notes their filter and checks, changes them, and destroys the injector,
 * which makes the service keep them. All visits share one service, so their order matters.
 */
import { createEnvironmentInjector, EnvironmentInjector, runInInjectionContext, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CurrentUserService } from '#core/user/current-user.service';
import { Screen } from '#core/navigation/screen';
import { LeftLists } from './left-lists.service';

class Rows {
  /**
   * Has one row, because the service doesn't keep an empty list.
   */
  readonly list = { rows: signal([1]), stop: () => undefined };
  filter = '';
  checked = 0;
  isNarrowed = (): boolean => !!this.filter;
  uncheck(): void {
    this.checked = 0;
  }
}

it('keeps search and filter unless the menu opens the page, and checked rows for the same page', () => {
  TestBed.configureTestingModule({ providers: [{ provide: CurrentUserService, useValue: {} }] });
  const newPage = (params = {}): Screen => new Screen('page', 'contacts-page', params, () => undefined);
  const visit = (page: Screen, change: Partial<Rows> = {}): unknown[] => {
    const providers = [{ provide: Screen, useValue: page }];
    const screen = createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector));
    const rows = runInInjectionContext(screen, () => TestBed.inject(LeftLists).take('contacts', () => new Rows()));
    // Noted before the change, so it shows what the visit received.
    const found = [rows.filter, rows.checked];
    Object.assign(rows, change);
    screen.destroy();
    return found;
  };
  const [first, second] = [newPage(), newPage()];
  visit(first, { checked: 2 });
  expect(visit(first)).toEqual(['', 2]);
  // Another page gets the same rows, but the 2 checks are cleared.
  expect(visit(second, { filter: 'leads', checked: 1 })).toEqual(['', 0]);
  // By a link, or after a contact was deleted in the details.
  expect(visit(newPage({ show: 'all' }))).toEqual(['leads', 0]);
  // No parameters and a filter: new rows are made.
  expect(visit(newPage())).toEqual(['', 0]);
  // `second` has its own kept entry, so 'leads' returns although the name now leads to other rows.
  // Its check was cleared on the same object by the visit with `show`.
  expect(visit(second)).toEqual(['leads', 0]);
});
