import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MenuRequests } from '#core/navigation/menu-requests.service';

/** Shows or hides the side menu on desktops; opens it over the page elsewhere. */
@Component({
  selector: 'menu-button',
  imports: [TranslatePipe],
  template: `<button
    type="button"
    class="icon-button"
    [attr.aria-label]="'menu' | translate"
    (click)="requests.toggle.next()"
  >
    <i class="icon" aria-hidden="true">menu</i>
  </button>`,
  styles: `
    :host {
      display: contents;
    }
    .icon-button {
      color: inherit;
    }
  `,
})
export class MenuButtonComponent {
  protected readonly requests = inject(MenuRequests);
}
