/*
 * Turns a card type into a question with two buttons and emits the action of the one clicked. The
 * type decides the text, the background and the pair of buttons. Nothing is changed here, so the
 * parent has to carry out the action and take the card away.
 */
import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PropertyReserveAction, PropertyReserveCardType } from '../property-reserve';

const { Close, OpenReserve, ReserveToProposal } = PropertyReserveAction;

/** Asks what to do with a reserve of the property that the contact already has. */
@Component({
  selector: 'property-reserve-card',
  imports: [TranslatePipe],
  template: `
    <b>{{ 'property_reserve_exist' | translate }}</b>
    @if (forProposal()) {
      {{ 'reserve_to_proposal' | translate }}
    }
    <div>
      @for (button of buttons(); track button.name) {
        <button type="button" class="button" (click)="actionSelected.emit(button.action)">
          {{ button.name | translate }}
        </button>
      }
    </div>
  `,
  styles: `
    :host {
      display: grid;
      gap: 4px;
      padding: 12px 16px;
      border-radius: var(--corner-card);
      background: var(--waiting-ground);
    }
    :host(.proposal) {
      background: var(--chip);
    }
    b {
      font-weight: 550;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
      margin-block-start: 4px;
    }
  `,
  host: { role: 'status', '[class.proposal]': 'forProposal()' },
})
export class PropertyReserveCardComponent {
  readonly type = input.required<PropertyReserveCardType>();
  readonly actionSelected = output<PropertyReserveAction>();

  /**
   * Any type other than ProposalReserveFound is treated as a plain reserve.
   */
  protected readonly forProposal = computed(() => this.type() === PropertyReserveCardType.ProposalReserveFound);
  /**
   * Close stands behind both 'no' and 'continue', so the parent handles them alike. The names are
   * translation keys and also the track keys of the loop, so they must differ within a list.
   */
  protected readonly buttons = computed(() =>
    this.forProposal()
      ? [
          { name: 'yes', action: ReserveToProposal },
          { name: 'no', action: Close },
        ]
      : [
          { name: 'continue', action: Close },
          { name: 'property_reserve_open_old', action: OpenReserve },
        ],
  );
}
