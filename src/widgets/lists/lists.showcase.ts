/*
 * Shows `LongListComponent` with made-up people in the states that a list can be in. The chosen
 * `state` is the question of a `PagedList`, whose `load` picks an answer to match: rows, an error
 * or nothing at all. The buttons edit that list directly, and the component draws the result. The
 * selection, the scroll position and the open person are signals here, outside the list, so they
 * outlive it when `there` removes it. A second list gets a plain sorted array and scrolls with the
 * page.
 */
import { DatePipe } from '@angular/common';
import { Component, inject, signal } from '@angular/core';
import { NEVER } from 'rxjs';
import { TextsService } from '#core/language/texts.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Selection } from './list-selection';
import { ListHeadingDirective, ListRowDirective } from './list-templates';
import { ListTextComponent } from './list-text.component';
import type { ListPlace } from './rows/list-view';
import { LongListComponent } from './long-list.component';
import { pagedList } from './paged-list';
import { failToRead, people, type ShowcasePerson, readPeople } from './showcase-people';

/**
 * These texts are both the labels of the buttons and the values that `load` compares. One without
 * a branch of its own there reads like 'pages': 50 rows at a time, with a wait of 100.
 */
const STATES = ['pages', 'slow pages', 'all at once', 'loading', 'empty', 'failed', 'next page fails'] as const;
type State = (typeof STATES)[number];

@Component({
  selector: 'lists-showcase',
  imports: [
    DatePipe,
    ListHeadingDirective,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    ProfileImageComponent,
  ],
  template: `
    <div class="choices">
      @for (name of states; track name) {
        <button type="button" class="button" [class.main]="state() === name" (click)="state.set(name)">
          {{ name }}
        </button>
      }
    </div>
    <div class="choices">
      <button type="button" class="button" (click)="list.restart()">Read again</button>
      <button type="button" class="button" (click)="insertAbove()">Insert 3 above</button>
      <button type="button" class="button" (click)="there.set(!there())">
        {{ there() ? 'Leave the list' : 'Come back' }}
      </button>
      <button type="button" class="button" (click)="selected.set(selected() ? undefined : nobody)">Select</button>
    </div>
    <div class="panes">
      <section class="card list">
        @if (there()) {
          <long-list
            label="People"
            selectable
            backToTop
            [rows]="list"
            [heading]="dayOf"
            [openRow]="open()?.db_id"
            [(selected)]="selected"
            [(place)]="place"
            (opened)="open.set($event)"
          >
            <ng-container *listRow="let person of list">
              <profile-image [letterProfileImage]="person.name" />
              <list-text [main]="person.name" [more]="person.phone">
                @if (person.note) {
                  <small>{{ person.note }}</small>
                }
              </list-text>
            </ng-container>
            <ng-container *listHeading="let day">{{ day | date: 'fullDate' : '' : locale() }}</ng-container>
            <item-empty-message
              whenEmpty
              icon="people"
              message="Nobody here yet. Add the first person, or bring your contacts from a spreadsheet."
            />
            <button type="button" class="button main" whenEmpty>New person</button>
            <button type="button" class="icon-button" selectionAction aria-label="Delete" (click)="removeSelected()">
              <i class="icon" aria-hidden="true">delete</i>
            </button>
          </long-list>
        }
      </section>
      @if (open(); as person) {
        <section class="card record">
          <h2>{{ person.name }}</h2>
          <p>{{ person.phone }}</p>
          <button type="button" class="button" (click)="rename(person)">Rename</button>
          <button type="button" class="button" (click)="list.remove(person.db_id); open.set(undefined)">Delete</button>
        </section>
      }
    </div>

    <h2>In a page that scrolls as a whole</h2>
    <section class="card">
      <long-list label="People of the page" inPage [rows]="byName" [heading]="letterOf">
        <list-text *listRow="let person of byName" [main]="person.name" [more]="person.phone" />
      </long-list>
    </section>
  `,
  styles: `
    .choices {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      margin-block-end: 12px;
    }
    .panes {
      display: flex;
      flex-wrap: wrap;
      gap: 24px;
    }
    .card {
      overflow: clip;
    }
    .list {
      inline-size: min(400px, 100%);
      block-size: 640px;
    }
    .record {
      flex: 1;
      padding: 16px;
    }
    h2 {
      margin-block: 24px 12px;
      font-size: 17px;
    }
    small {
      display: block;
      font-weight: 400;
      white-space: normal;
    }
  `,
})
export class ListsShowcase {
  protected readonly states = STATES;
  protected readonly state = signal<State>('pages');
  protected readonly there = signal(true);
  /**
   * Holds the row itself, not its key, so an edit must set it again or the card keeps showing the
   * old values.
   */
  protected readonly open = signal<ShowcasePerson | undefined>(undefined);
  /**
   * Undefined means that selecting is off, while an empty set means that it is on with no row
   * selected. The "Select" button switches between the two.
   */
  protected readonly selected = signal<Selection>(undefined);
  protected readonly place = signal<ListPlace | undefined>(undefined);
  /**
   * One set can serve every time, because `ListSelection` builds a new set for each change and
   * leaves this one empty.
   */
  protected readonly nobody: Selection = new Set();
  protected readonly all = people(10_000);
  /**
   * `toSorted` returns a copy, so `all` keeps the order in which `load` pages through it. Sorting
   * also brings names with the same initial together for `letterOf`.
   */
  protected readonly byName = this.all.toSorted((one, other) => one.name.localeCompare(other.name));
  protected readonly locale = inject(TextsService).locale;
  /**
   * Returns the plain date text because it runs for every row; the `*listHeading` template formats
   * it only for headings that are drawn.
   */
  protected readonly dayOf = (person: ShowcasePerson): string => person.since;
  /**
   * Names must not be empty: the assertion hides that `name[0]` would then be undefined.
   */
  protected readonly letterOf = (person: ShowcasePerson): string => person.name[0]!;
  /**
   * Counts down from zero, so each inserted row gets a negative key that no earlier insert has
   * used.
   */
  #newest = 0;

  protected readonly list = pagedList({
    question: this.state,
    // The order of the checks matters only for the cursor: the first page has an empty one, so
    // 'next page fails' passes the second check, reads 50 people, and fails when the next page is
    // asked for with a cursor. `NEVER` neither emits nor ends, which keeps the list loading until
    // the state changes.
    load: (cursor, state) => {
      if (state === 'loading') return NEVER;
      if (state === 'failed' || (state === 'next page fails' && cursor)) return failToRead();
      if (state === 'empty') return readPeople([], cursor);
      return readPeople(this.all, cursor, {
        size: state === 'all at once' ? this.all.length : 50,
        wait: state === 'slow pages' ? 2000 : 100,
      });
    },
  });

  /**
   * The spread keeps `db_id`, by which the list finds the row. Each call switches the note on or
   * off, so the row's height changes in both directions.
   */
  protected rename(person: ShowcasePerson): void {
    const renamed = {
      ...person,
      name: `${person.name} (renamed)`,
      note: person.note ? '' : 'A new note that makes the row higher than it was before it was edited.',
    };
    this.list.replace(person.db_id, renamed);
    this.open.set(renamed);
  }

  /**
   * `db_id` is evaluated before `name`, so both use the same number: the first click adds -1 to -3
   * as "Aaron 1" to "Aaron 3", the second goes on with -4.
   */
  protected insertAbove(): void {
    for (let i = 0; i < 3; i++)
      this.list.insert({
        db_id: --this.#newest,
        name: `Aaron ${-this.#newest}`,
        phone: '',
        since: '2026-04-01',
        note: '',
      });
  }

  /**
   * Removing rows doesn't disturb the loop, since `ListSelection` later replaces the set instead
   * of changing it. What remains is an empty set, so selecting stays on.
   */
  protected removeSelected(): void {
    for (const key of this.selected() ?? []) this.list.remove(key);
  }
}
