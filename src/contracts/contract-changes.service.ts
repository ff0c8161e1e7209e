/*
 * Provides one app-wide `AgreementChanges` for contracts, with nothing added.
 */
import { Injectable } from '@angular/core';
import { AgreementChanges } from '#leases/inputs/lists/agreement-changes';

@Injectable({ providedIn: 'root' })
export class ContractChanges extends AgreementChanges {}
