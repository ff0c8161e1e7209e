/*
 * Gives the card's template the lease, the user's locale and two helpers: a test for managed items
 * and a lookup of landlords' names.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ItemRowComponent } from '../inputs/cards/item-row.component';
import { TermLineComponent } from '../inputs/cards/term-line.component';
import { isManaged } from '../item-kinds';
import type { Lease } from '../lease';

/** Items billed besides the rent, taxes, and fines and interest for late payment. */
@Component({
  selector: 'lease-charges',
  imports: [DecimalPipe, DetailsCardComponent, ItemRowComponent, TermLineComponent, TranslatePipe, ValueFormatPipe],
  templateUrl: './lease-charges.component.html',
  styleUrl: '../inputs/cards/cards.css',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class LeaseChargesComponent {
  readonly lease = input.required<Lease>();

  /**
   * Templates reach only members of their class, so the imported function is exposed as one.
   */
  protected readonly isManaged = isManaged;
  protected readonly locale = inject(TextsService).locale;

  /**
   * Both sides are compared as strings, since a key may be a number or text: 12 finds the owner
   * with '12'. Returns undefined without a property, without owners or without a match.
   */
  protected getLandlordName(key: string | number): string | undefined {
    return this.lease().property?.owners?.find(({ db_id }) => String(db_id) === String(key))?.name;
  }
}
