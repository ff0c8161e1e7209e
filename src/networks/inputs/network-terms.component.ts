/*
 * Asks for consent in a dialog and hands the answer to whoever opened it. Cancelling closes
 * without a result, which makes `Memberships.join` stop before any request. Entering closes with
 * an object, so consent counts even when `all` is false.
 */
import { Component, inject, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';

/** The terms that an administrator accepts before joining, and the choice whether all users join. */
@Component({
  selector: 'network-terms',
  imports: [InputCheckboxComponent, TranslatePipe],
  template: `
    <h2>{{ 'network_user_terms' | translate }}</h2>
    <input-checkbox name="allUsers" [label]="'add_all_users_network' | translate" [(checked)]="all" />
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="screen.close({ all: all() })">
        {{ 'enter_the_network' | translate }}
      </button>
    </footer>
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
      padding: 24px;
    }
    h2 {
      margin: 0;
      font: inherit;
    }
    footer {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
      margin-block-start: 8px;
    }
  `,
})
export class NetworkTermsComponent {
  readonly screen = inject<Screen<{ all: boolean }>>(Screen);
  /**
   * Ticked at first, so the whole agency joins unless the administrator clears it. The value
   * reaches `addNetworkGroupMember` as `all`.
   */
  protected readonly all = signal(true);
}
