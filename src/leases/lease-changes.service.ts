/*
 * Gives leases an app-wide instance of their own of `AgreementChanges`.
 */
import { Injectable } from '@angular/core';
import { AgreementChanges } from './inputs/lists/agreement-changes';

@Injectable({ providedIn: 'root' })
export class LeaseChanges extends AgreementChanges {}
