/*
 * Shows three sortable lists over two signals of strings. The first two are bound both ways: a
 * list writes a newly ordered array into its signal, and the loop then draws the entries in that
 * order. The third reads the first signal one way and is disabled, so it follows each change made
 * in the first list but makes none itself.
 */
import { Component, signal } from '@angular/core';
import { SortableItemComponent } from './sortable-item.component';
import { SortableListComponent } from './sortable-list.component';

@Component({
  selector: 'ordering-showcase',
  imports: [SortableItemComponent, SortableListComponent],
  template: `
    <h2>Rows</h2>
    <sortable-list aria-label="Stages" [(items)]="stages">
      @for (stage of stages(); track stage) {
        <sortable-item [name]="stage">{{ stage }}</sortable-item>
      }
    </sortable-list>
    <p>
      <output data-name="stages">{{ stages().join(', ') }}</output>
    </p>
    <h2>Tiles</h2>
    <sortable-list aria-label="Photos" tiles [(items)]="photos">
      @for (photo of photos(); track photo) {
        <sortable-item [name]="photo">
          <div class="photo">{{ photo }}</div>
        </sortable-item>
      }
    </sortable-list>
    <p>
      <output data-name="photos">{{ photos().join(', ') }}</output>
    </p>
    <h2>Only to be read</h2>
    <sortable-list aria-label="Fixed" disabled [items]="stages()">
      @for (stage of stages(); track stage) {
        <sortable-item [name]="stage">{{ stage }}</sortable-item>
      }
    </sortable-list>
  `,
  styles: `
    :host {
      display: block;
      max-inline-size: 560px;
    }
    .photo {
      display: grid;
      place-items: center;
      block-size: 96px;
      background: var(--chip);
    }
  `,
})
export class OrderingShowcase {
  /**
   * Each string is both the entry's name and its tracking key in the loops, so the strings in a
   * list must differ.
   */
  protected readonly stages = signal(['Contato', 'Visita', 'Proposta', 'Contrato']);
  protected readonly photos = signal(['Fachada', 'Sala', 'Cozinha', 'Suíte', 'Varanda']);
}
