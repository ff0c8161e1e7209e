import { Component, input } from '@angular/core';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';

/** A statement as the server wrote it. Its styles and the app's don't mix. */
@Component({
  selector: 'commission-report-container',
  imports: [MarkupViewerComponent],
  template: `<markup-viewer
    id="commission-report-content-container"
    class="commission-report-content-container"
    [html]="commissionReportBody()"
    [prepare]="nameContent"
  />`,
  styles: `
    :host {
      display: block;
    }
  `,
})
export class CommissionReportContainerComponent {
  readonly commissionReportBody = input<string>();

  protected readonly nameContent = (content: HTMLElement): void => void (content.id = 'body-content');
}
