/*
 * Demonstrates the data table with invented units, in one state at a time chosen by the buttons.
 * The editing state fills a wide table with input cells, whose changes go through `change` into
 * `all`; the other states share a table that can be sorted, selected and opened. Both draw from
 * the same `all` signal, so edits are still there after a switch of state.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { PrintService } from '#core/printing/print.service';
import type { Selection } from '#widgets/lists/list-selection';
import { pagedList } from '#widgets/lists/paged-list';
import { failToRead } from '#widgets/lists/showcase-people';
import { CellInputComponent } from './cell-input.component';
import { DataTableComponent } from './data-table.component';
import type { TableColumn } from './table-columns';
import { TableCellDirective, TableHeadDirective } from './table-templates';

/**
 * Everything derives from the index, so each load shows the same units. Index 10 gives AP11,
 * 2026-02-13, an area of 118.5, 3 bedrooms and a price of 1,310,000. The remainders keep months
 * within 1 to 9 and days within 10 to 16, so the dates are valid without padding.
 */
const units = (count: number): Unit[] =>
  Array.from({ length: count }, (_, i) => ({
    db_id: i,
    code: `AP${i + 1}`,
    owner: ['Érica Nogueira', 'Caio Prado', 'Marina Albuquerque de Vasconcelos', 'Bruno Sato'][i % 4]!,
    since: `2026-0${1 + (i % 9)}-1${i % 7}`,
    area: 48.5 + ((i * 7) % 90),
    bedrooms: 1 + (i % 4),
    price: 420_000 + ((i * 7919) % 900) * 1000,
  }));

/**
 * `db_id` identifies a unit across edits, since `change` and `raise` replace the objects with
 * copies.
 */
interface Unit {
  db_id: number;
  code: string;
  owner: string;
  since: string;
  area: number;
  bedrooms: number;
  price: number;
}

const STATES = ['to read', 'to edit', 'in a page', 'loading', 'empty', 'failed'] as const;

@Component({
  selector: 'table-showcase',
  imports: [CellInputComponent, DataTableComponent, TableCellDirective, TableHeadDirective],
  template: `
    <div class="choices">
      @for (name of states; track name) {
        <button type="button" class="button" [class.main]="state() === name" (click)="state.set(name)">
          {{ name }}
        </button>
      }
      <button type="button" class="button" (click)="print.print().subscribe()">Print</button>
      <output>{{ open()?.code }}</output>
    </div>
    @if (state() === 'to edit') {
      <data-table class="card high" label="Units" [rows]="all()" [columns]="wide">
        <ng-container *tableHead="let name">
          @if (name === 'price') {
            <button type="button" class="icon-button" aria-label="Raise by a tenth" (click)="raise()">
              <i class="icon" aria-hidden="true">autorenew</i>
            </button>
          }
        </ng-container>
        <ng-container *tableCell="let unit of all(); let column = column; let chosen = chosen">
          <cell-input
            [label]="column.heading + ' of ' + unit.code"
            [readonly]="column.name === 'code'"
            [mask]="masks[column.name] ?? ''"
            [value]="$any(unit)[column.name]"
            (valueChange)="change(column.name, $event, unit)"
          />
          @if (chosen && column.name !== 'code') {
            <button
              type="button"
              class="icon-button"
              aria-label="Copy to all"
              (click)="change(column.name, $any(unit)[column.name])"
            >
              <i class="icon" aria-hidden="true">content_copy</i>
            </button>
          }
        </ng-container>
      </data-table>
    } @else {
      @for (name of states; track name) {
        @if (name === state()) {
          <data-table
            class="card"
            label="Units"
            opens
            selectable
            [class.high]="name !== 'in a page'"
            [inPage]="name === 'in a page'"
            [rows]="rows()"
            [columns]="columns()"
            [openRow]="open()?.db_id"
            [(selected)]="selected"
            (opened)="open.set($event)"
          >
            <b *tableCell="let unit of all(); named: 'code'">{{ unit.code }}</b>
          </data-table>
        }
      }
    }
  `,
  styles: `
    .choices {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px;
      margin-block-end: 12px;
    }
    .card {
      overflow: clip;
    }
    .card:not(.high) {
      --headings-top: -24px;
    }
    .high {
      block-size: max(400px, 100dvh - 220px);
    }
    b {
      font-weight: 550;
    }
  `,
})
export class TableShowcase {
  protected readonly print = inject(PrintService);
  protected readonly states = STATES;
  protected readonly state = signal<(typeof STATES)[number]>('to read');
  protected readonly all = signal(units(1000));
  /**
   * Keeps the object as it was when opened. The table receives only its `db_id`, which still
   * matches after an edit has replaced the unit.
   */
  protected readonly open = signal<Unit | undefined>(undefined);
  protected readonly selected = signal<Selection>(undefined);
  /**
   * Kept in a field so that `rows` returns the same list each time it is computed.
   */
  readonly #failing = pagedList<Unit>({ load: () => failToRead() });
  /**
   * Tests with `in` because the value for "loading" is itself undefined; a fallback with `??`
   * would show all units there. The states without an entry in `faces` show `all`.
   */
  protected readonly rows = computed(() => {
    const faces = { loading: undefined, empty: [], failed: this.#failing };
    return this.state() in faces ? faces[this.state() as keyof typeof faces] : this.all();
  });
  /**
   * Computed because the total of the prices must follow edits made in the other table.
   */
  protected readonly columns = computed<TableColumn<Unit>[]>(() => [
    { name: 'code', heading: 'Code', sortable: true, width: 96, fixed: true },
    { name: 'owner', heading: 'Owner', sortable: true, width: 220 },
    { name: 'since', heading: 'Since', sortable: true, format: 'date' },
    { name: 'area', heading: 'Area', sortable: true, format: 'number', align: 'end', onPhone: 'hidden' },
    { name: 'bedrooms', heading: 'Bedrooms', align: 'end', onPhone: 'hidden' },
    {
      name: 'price',
      heading: 'Price',
      sortable: true,
      format: 'currency',
      width: 180,
      onPhone: 'beside',
      total: this.all().reduce((sum, { price }) => sum + price, 0),
    },
  ]);
  /**
   * With the default of 120 pixels for columns without a width, these 19 columns need at least
   * 2476 pixels, which makes the table scroll sideways on common screens. The notes have no field
   * in `Unit`: their cells start empty, and typing adds the field to the copied unit.
   */
  protected readonly wide: TableColumn<Unit>[] = [
    { name: 'code', heading: 'Code', sortable: true, width: 96 },
    { name: 'owner', heading: 'Owner', sortable: true, width: 280 },
    { name: 'area', heading: 'Area', sortable: true, align: 'end' },
    { name: 'bedrooms', heading: 'Bedrooms', sortable: true, align: 'end' },
    { name: 'price', heading: 'Price', sortable: true, align: 'end', width: 180 },
    ...Array.from({ length: 14 }, (_, i) => ({ name: `note${i}`, heading: `Note ${i + 1}` })),
  ];
  /**
   * Keyed by column name. Columns missing here get an empty mask in the template, so their cells
   * emit the text as typed.
   */
  protected readonly masks: Record<string, string> = {
    area: 'propertyArea',
    bedrooms: 'wholeNumber',
    price: 'currency',
  };

  /** Changes one unit, or all without `only`. */
  protected change(field: string, value: unknown, only?: Unit): void {
    // Builds a new array and copies the changed units, because a signal notifies its readers only
    // when it gets a different value. Units that don't match keep their identity.
    this.all.update((all) =>
      all.map((unit) => (!only || unit.db_id === only.db_id ? { ...unit, [field]: value } : unit)),
    );
  }

  protected raise(): void {
    // Rounding removes the fractions of the multiplication. Repeated clicks compound: 420,000
    // becomes 462,000, then 508,200.
    this.all.update((all) => all.map((unit) => ({ ...unit, price: Math.round(unit.price * 1.1) })));
  }
}
