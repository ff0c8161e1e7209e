import { Component, input } from '@angular/core';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';

/** Renders the server's HTML. Its styles and the app's don't affect each other. */
@Component({
  selector: 'commission-report-container',
  imports: [MarkupViewerComponent],
  template: `<markup-viewer
    name="commission-report-content-container"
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
