/*
 * Shows a block as a card that folds and unfolds. The block's units are filtered to those with
 * numeric numbers, cut to the folded limit, and turned into circles with text, colour and status
 * word. A click on a circle hands its unit to the parent through `opened`, and the footer shows
 * the block's own totals, which don't depend on the filter or the folding.
 */
import { Component, computed, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { twoDigits } from '#core/dates/typed-time';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { BuildingUnit, SalesMirror } from '../property-answers';
import { STATUS_COLORS, stateOf, statusWord } from './sales-mirror';
import { UnitStatusComponent } from './unit-status.component';

/** How many units a folded card shows. Its footer is shorter, too. */
const FOLDED = 24;
/** From this number on, unit numbers are shown in smaller type. */
const limitUnity = 10_000;

/** One block of a building, with a coloured circle for each unit's state. */
@Component({
  selector: 'mirror-block',
  imports: [TranslateKnownPipe, TranslatePipe, UnitStatusComponent],
  template: `
    <h3>
      <button type="button" [attr.aria-expanded]="expanded()" (click)="expanded.set(!expanded())">
        {{ 'court_type' | translate }}: {{ (block().property_block | translateKnown) || 'N/A' }}
        <i class="icon" aria-hidden="true">{{ expanded() ? 'keyboard_arrow_up' : 'keyboard_arrow_down' }}</i>
      </button>
    </h3>
    <div class="units">
      @for (circle of circles(); track circle.unit.db_id) {
        <button
          type="button"
          [class.long]="circle.long"
          [style.--status]="circle.color"
          [title]="circle.text ? '' : circle.unit.address_complement || ('no_complement' | translate)"
          [attr.aria-description]="circle.word | translate"
          (click)="opened.emit(circle.unit)"
        >
          {{ circle.text || 'N/A' }}
        </button>
      }
    </div>
    <footer>
      <span
        ><b>{{ twoDigits(block().total) }}</b> {{ 'total' | translate }}</span
      >
      @for (entry of block().units_status; track entry.status) {
        <unit-status class="plain" [status]="entry.status" [count]="entry.count" />
      }
    </footer>
  `,
  styleUrl: './mirror-block.component.css',
  host: { class: 'card', '[class.expanded]': 'expanded()' },
})
export class MirrorBlockComponent {
  /**
   * A new block object also resets `expanded`, since that signal takes this input as its source.
   */
  readonly block = input.required<SalesMirror['units_grouped'][number]>();
  readonly opened = output<BuildingUnit>();

  protected readonly twoDigits = twoDigits;
  /** Folded again after each load. */
  protected readonly expanded = linkedSignal({ source: this.block, computation: () => false });
  /** Units whose number isn't one, such as "A1", stand only in the table. */
  protected readonly units = computed(() =>
    this.block().properties.filter(({ property_unity }) => !Number.isNaN(Number(property_unity))),
  );
  /**
   * Keeps the order in which the block lists its units, so a folded card shows the first ones. An
   * end of `undefined` makes `slice` keep them all.
   */
  protected readonly circles = computed(() =>
    this.units()
      .slice(0, this.expanded() ? undefined : FOLDED)
      .map((unit) => {
        const [state, number] = [stateOf(unit), unit.property_unity];
        // Unit "5" is shown as "05", and "12" stays as it is. An empty number passes the filter
        // above, because `Number('')` is 0, but stays empty here, so the template shows "N/A" and
        // puts the complement in the title.
        const text = number && (Number(number) < 10 ? `0${number}` : number);
        const long = Number(number) > limitUnity;
        return { unit, text, long, color: STATUS_COLORS[state], word: statusWord(state) };
      }),
  );
}
