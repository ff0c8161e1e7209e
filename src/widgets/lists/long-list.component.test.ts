import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { delay, of } from 'rxjs';
import { ListRowDirective } from './list-templates';
import type { ListPlace } from './rows/list-view';
import { LongListComponent } from './long-list.component';
import { pagedList } from './paged-list';

const people = Array.from({ length: 500 }, (_, index) => ({ db_id: index + 1, name: `Person ${index + 1}` }));

@Component({
  imports: [ListRowDirective, LongListComponent],
  template: `<long-list label="People" [rows]="people" [(place)]="place"
    ><b *listRow="let person of people">{{ person.name }}</b></long-list
  >`,
})
class PeoplePage {
  readonly place = signal<ListPlace | undefined>({ key: 130, index: 129, top: -12 });
  readonly people = pagedList({
    load: (cursor) => {
      const from = Number(cursor);
      return of({ rows: people.slice(from, from + 50), cursor: String(from + 50) }).pipe(delay(0));
    },
  });
}

it('reads on to the place where somebody has been, and begins there', async () => {
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
  const fixture = TestBed.createComponent(PeoplePage);
  const rows = (): string[] =>
    [...fixture.nativeElement.querySelectorAll('.row')].map((row: HTMLElement) => row.textContent.trim());
  await vi.waitFor(() => expect(rows()).toContain('Person 130'));
  expect(rows()).not.toContain('Person 1');
});
