/*
 * Puts a past state of a deal into an `OpenedDeal` of its own, which the frame injects, and
 * suspends the user's access to deals for as long as the page exists.
 */
import { Component, DestroyRef, inject, input, type OnInit } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { DealDetails } from '../deal';
import { DealFrameComponent } from './deal-frame.component';
import { OpenedDeal } from './opened-deal.service';

/** Shows a deal's state from the history. */
@Component({
  selector: 'deal-revision',
  imports: [DealFrameComponent],
  template: `<deal-frame />`,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
  `,
  providers: [OpenedDeal],
})
export class DealRevisionPage implements OnInit {
  readonly deal = input.required<DealDetails>();

  readonly #opened = inject(OpenedDeal);
  readonly #permissions = inject(PermissionStoreService);
  readonly #life = inject(DestroyRef);

  ngOnInit(): void {
    this.#opened.showRevision(this.deal());
    // `suspend` is called at once; only the function it returns waits until the page is destroyed.
    this.#life.onDestroy(this.#permissions.suspend('deal'));
  }
}
