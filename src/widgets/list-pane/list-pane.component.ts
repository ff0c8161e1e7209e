import { Component, contentChild } from '@angular/core';

/**
 * The column of a list: head, strips and rows. A panel marked `#over over` covers them, and the list keeps its state
 * below.
 *
 *     <list-pane>
 *       <list-head … /><result-strip … /><long-list … />
 *       @if (filtering()) { <lease-filter #over over /> }
 *     </list-pane>
 */
@Component({
  selector: 'list-pane, [listPane]',
  template: `
    <div class="list" [inert]="!!over()"><ng-content /></div>
    <div class="over" [hidden]="!over()"><ng-content select="[over]" /></div>
  `,
  styles: `
    :host {
      /* Where the results of a search start, which cover the rows. */
      --results-top: 108px;
      position: relative;
      display: block;
      block-size: 100%;
      background: var(--card);
    }
    .list,
    .over {
      position: absolute;
      inset: 0;
    }
    .list {
      display: flex;
      flex-direction: column;
    }
    .over {
      z-index: 6;
    }
    @media (max-width: 1023px) {
      :host {
        --results-top: calc(56px + env(safe-area-inset-top));
      }
    }
  `,
})
export class ListPaneComponent {
  protected readonly over = contentChild<unknown>('over');
}
