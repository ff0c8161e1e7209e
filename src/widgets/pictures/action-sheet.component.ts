import { Component, inject, input, ViewEncapsulation } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';

export interface SheetAction {
  /** A translation key, which also identifies the chosen action. */
  name: string;
  icon: string;
  /** Colors the action as destructive. */
  danger?: boolean;
}

/** A short menu at the bottom of a phone's screen. Closes with the name of the chosen action. */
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
  // The styles also position the dialog around the sheet.
  encapsulation: ViewEncapsulation.None,
})
class ActionSheetComponent {
  readonly actions = input.required<readonly SheetAction[]>();
  readonly screen = inject<Screen<string>>(Screen);
}

/** Resolves with the name of the chosen action, or undefined when the user closes the sheet. */
export function openActionSheet(navigation: Navigation, actions: readonly SheetAction[]): Promise<string | undefined> {
  return navigation.openModal(ActionSheetComponent, { actions }, { style: 'modal-action-sheet' });
}
