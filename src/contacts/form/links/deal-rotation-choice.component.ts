/*
 * Lets the user hand the contact to a deal rotation from a popover, or undo that. The form stores
 * just the id of the rotation, so the name to display comes from the item remembered here. Manager
 * and rotation exclude each other: choosing a rotation clears the manager after keeping a copy,
 * and removing it puts the copy back. The list of rotations is requested when the component is
 * created.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, of } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DealRotationService } from '#deals/deal-rotation.service';
import type { PopoverItem } from '#widgets/popovers/popover-item';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { ContactManager } from '../../contact';
import type { ContactForm } from '../contact-rules';

interface RotationItem extends PopoverItem {
  /**
   * The id of the rotation as text, which is what the form stores in `deal_rotation_id`.
   */
  reference: string;
}

/** Assigns the contact to a deal rotation, which chooses the manager, instead of to a user. */
@Component({
  selector: 'deal-rotation-choice',
  imports: [TranslateKnownPipe, TranslatePipe],
  template: `
    @if (dealRotationName(); as name) {
      <p>
        {{ type() + '_added_rotation' | translate }} "{{ name | translateKnown }}"
        {{ 'contact_added_rotation_notify' | translate }}.
        <button type="button" class="text-link" (click)="removeRotation()">{{ 'click_here' | translate }}</button>
        {{ 'contact_click_to_cancel' | translate }}.
      </p>
    } @else {
      <button type="button" class="text-link" aria-haspopup="listbox" (click)="choose($event)">
        {{ 'add_' + type() + '_in_rotation' | translate }}
      </button>
    }
  `,
  styles: `
    p {
      margin: 0;
    }
    .text-link {
      text-align: start;
    }
  `,
  host: { class: 'deal-rotation' },
})
export class DealRotationChoiceComponent {
  readonly contact = input.required<ContactForm>();
  readonly type = input.required<'contact' | 'lead'>();
  readonly #navigation = inject(Navigation);
  readonly #chosen = signal<RotationItem | undefined>(undefined);
  /** The former manager, restored if the user removes the rotation again. */
  #manager: ContactManager | null = null;
  /** The name of the chosen rotation; empty after a manager is chosen. */
  protected readonly dealRotationName = computed(() => {
    const chosen = this.#chosen();
    // The remembered item counts only while the form still holds its id. If a manager is chosen
    // elsewhere, the id becomes null, the comparison fails and the template shows the button
    // again.
    return chosen && chosen.reference === this.contact().deal_rotation_id().value() ? chosen.name : '';
  });
  /**
   * `toSignal` subscribes at once, so the items are usually there by the first click. A failed
   * request gives an empty list instead of an error thrown on reading the signal.
   */
  protected readonly dealRotationPopover = toSignal(
    inject(DealRotationService)
      .getDealsRotations({ type: 'rotation', active: 'true' })
      .pipe(
        map(({ rotations }) =>
          rotations.map(({ db_id, description, pipeline }): RotationItem =>
            toItem(String(db_id), description, pipeline?.name),
          ),
        ),
        catchError(() => of([])),
      ),
    { initialValue: [] },
  );

  protected async choose(event: Event): Promise<void> {
    const chosen = await this.#navigation.openPopover(
      PopoverItemsComponent,
      { items: this.dealRotationPopover() },
      { event, style: 'popover-default' },
    );
    // Closing the popover without a choice leaves the form as it is.
    if (!chosen) return;
    this.#chosen.set(chosen);
    // Must be read before the update below, which sets the manager to null.
    this.#manager = this.contact().manager().value();
    // Both fields change in one update, so the form never holds a manager and the new rotation
    // together.
    this.contact()().value.update((record) => ({ ...record, manager: null, deal_rotation_id: chosen.reference }));
  }

  protected removeRotation(): void {
    // `#chosen` can keep its item, because the null id is enough to empty the displayed name.
    this.contact()().value.update((record) => ({ ...record, manager: this.#manager, deal_rotation_id: null }));
  }
}

/** `description` is the stage in which the rotation creates the deal. */
function toItem(reference: string, name: string, description = ''): RotationItem {
  // Spreading an empty string adds no keys, so a rotation without a pipeline gets no `description`
  // at all: `toItem('7', 'Sales')` gives `{ reference: '7', name: 'Sales' }`.
  return { reference, name, ...(description && { description }) };
}
