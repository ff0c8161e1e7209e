import { Component } from '@angular/core';

/** A row of the table of analyses. */
@Component({ selector: 'analysis-item', template: '<ng-content />', host: { style: 'display: contents' } })
export class AnalysisItemComponent {}
