/*
 * Renders the HTML of a pop-up in a small card of limited height, where taller content is cut off.
 * The wrapper is inert, so links in the content take neither clicks nor focus, and the preview can
 * sit inside a button.
 */
import { Component, input } from '@angular/core';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';

/** Shows how a pop-up will look on the site. It isn't interactive. */
@Component({
  selector: 'popup-preview',
  imports: [MarkupViewerComponent],
  template: `<div inert><markup-viewer [html]="content()" /></div>`,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      align-items: center;
      block-size: 200px;
      padding: 0 28px;
      background: var(--brand-third);
    }
    div {
      max-block-size: 168px;
      padding: 0 16px;
      overflow: hidden;
      border-radius: var(--corner);
      background: var(--card);
      box-shadow: var(--shadow);
      text-align: start;
    }
    markup-viewer {
      zoom: 0.85;
    }
  `,
})
export class PopupPreviewComponent {
  readonly content = input.required<string>();
}
