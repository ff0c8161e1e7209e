import { createEnvironmentInjector, EnvironmentInjector, runInInjectionContext, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { CurrentUserService } from '#core/user/current-user.service';
import { Screen } from '#core/navigation/screen';
import { LeftLists } from './left-lists.service';

class Rows {
  readonly list = { rows: signal([1]), stop: () => undefined };
  filter = '';
  checked = 0;
  isNarrowed = (): boolean => !!this.filter;
  uncheck(): void {
    this.checked = 0;
  }
}

it('gives filtered and checked rows only to the page that left them', () => {
  TestBed.configureTestingModule({ providers: [{ provide: CurrentUserService, useValue: {} }] });
  const visit = (page: Screen, change: (rows: Rows) => void): Omit<Rows, 'uncheck'> => {
    const screen = createEnvironmentInjector(
      [{ provide: Screen, useValue: page }],
      TestBed.inject(EnvironmentInjector),
    );
    const rows = runInInjectionContext(screen, () => TestBed.inject(LeftLists).take('contacts', () => new Rows()));
    const found = { ...rows };
    change(rows);
    screen.destroy();
    return found;
  };
  const [first, second, third] = ['1', '2', '3'].map((name) => new Screen('page', name, {}, () => undefined)) as [
    Screen,
    Screen,
    Screen,
  ];

  visit(first, (rows) => (rows.checked = 2));
  expect(visit(first, () => undefined).checked).toBe(2);
  const { list, checked } = visit(second, (rows) => (rows.filter = 'leads'));
  expect([checked, list === visit(third, () => undefined).list]).toEqual([0, false]);
  expect([visit(second, () => undefined).filter, visit(third, () => undefined).filter]).toEqual(['leads', '']);
});
