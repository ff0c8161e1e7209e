/*
 * Lists the codes of a slip with a copy button for each, and falls back to a status line with the
 * slip's message when there is no code to show. Everything on the card derives from the slip
 * input. The component renews nothing itself: it emits an event and leaves the work to its parent.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CopyButtonComponent } from '#integrations/copy-button.component';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import type { BankSlip } from '../invoice';

/** The codes of the bank slip, or the reason why the bank refused it. */
@Component({
  selector: 'invoice-slip',
  imports: [CopyButtonComponent, DetailsCardComponent, TranslatePipe],
  template: `
    <details-card [heading]="'bank_slip' | translate">
      @for (code of codes(); track code.name) {
        <div class="line">
          <span
            ><small>{{ code.name | translate }}</small
            ><span [class]="code.name">{{ code.text }}</span></span
          >
          <copy-button [text]="code.text" [label]="code.name | translate" />
        </div>
      } @empty {
        <div class="line" [class.refused]="slip().status === 'refused'">
          <span
            >{{ 'invoice_slip_' + slip().status | translate }}<small>{{ slip().message }}</small></span
          >
          @if (slip().status === 'refused' && renewable()) {
            <button type="button" class="button" (click)="renewed.emit()">{{ 'try_again' | translate }}</button>
          }
        </div>
      }
      @if (slip().simulated && codes().length) {
        <div class="line">
          <small>{{ 'invoice_slip_simulated' | translate }}</small>
        </div>
      }
    </details-card>
  `,
  styleUrl: './invoice-cards.css',
  styles: `
    .refused {
      color: var(--danger);
    }
    .pix_copy_and_paste {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
  `,
})
export class InvoiceSlipComponent {
  readonly slip = input.required<BankSlip>();
  /**
   * Off by default, so a refused slip offers another try only where the parent asks for it.
   */
  readonly renewable = input(false);
  readonly renewed = output();

  protected readonly codes = computed(() => {
    const { status, digitable_line, pix_code } = this.slip();
    // Each name is the translation key, the track key and the CSS class of its row, so renaming
    // pix_copy_and_paste also means changing the selector in the styles.
    const codes = [
      { name: 'invoice_slip_line', text: digitable_line },
      { name: 'pix_copy_and_paste', text: pix_code },
    ];
    // A registered slip with a line but no pix_code gives one row. Any other status gives none,
    // even if codes came along, and the template then shows the status.
    return codes.filter(({ text }) => text && status === 'registered');
  });
}
