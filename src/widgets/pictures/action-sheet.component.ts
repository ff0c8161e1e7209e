import { Component, inject, input, ViewEncapsulation } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';

export interface SheetAction {
  /** A translation key; the opener tells by it what was chosen. */
  name: string;
  icon: string;
  /** It takes something away. */
  danger?: boolean;
}

/** A few things to do, at the thumb's end of a phone. It closes with the name of the chosen one. */
@Component({
  selector: 'action-sheet',
  imports: [TranslatePipe],
  template: `
    <h2 class="visually-hidden">{{ 'actions' | translate }}</h2>
    @for (action of actions(); track action.name) {
      <button type="button" [class.danger]="action.danger" (click)="screen.close(action.name)">
        <i class="icon" aria-hidden="true">{{ action.icon }}</i>{{ action.name | translate }}
      </button>
    }
    <button type="button" (click)="screen.close()">
      <i class="icon" aria-hidden="true">close</i>{{ 'cancel' | translate }}
    </button>
  `,
  styleUrl: './action-sheet.component.css',
  // It also places the dialog that holds it.
  encapsulation: ViewEncapsulation.None,
})
class ActionSheetComponent {
  readonly actions = input.required<readonly SheetAction[]>();
  readonly screen = inject<Screen<string>>(Screen);
}

/** Resolves with the name of the chosen action; with nothing when the sheet was left. */
export function openActionSheet(navigation: Navigation, actions: readonly SheetAction[]): Promise<string | undefined> {
  return navigation.openModal(ActionSheetComponent, { actions }, { style: 'modal-action-sheet' });
}
