import { Component } from '@angular/core';

/** A row of the table of documents. */
@Component({ selector: 'document-item', template: '<ng-content />', host: { style: 'display: contents' } })
export class DocumentItemComponent {}
