import { Component } from '@angular/core';

/** The place of a landlord's entry in the list. */
@Component({
  selector: 'landlord-transactions',
  template: '<ng-content />',
  host: { style: 'display: contents' },
})
export class LandlordTransactionsComponent {}
