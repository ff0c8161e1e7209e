import { CdkDialogContainer } from '@angular/cdk/dialog';
import { CdkPortalOutlet } from '@angular/cdk/portal';
import { Component } from '@angular/core';

/** Puts the content into a section. Otherwise screen readers would take its header and footer for those of the page. */
@Component({
  selector: 'dialog-container',
  imports: [CdkPortalOutlet],
  template: '<section><ng-template cdkPortalOutlet /></section>',
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    section {
      display: contents;
    }
  `,
})
export class DialogContainerComponent extends CdkDialogContainer {}
