import { computed, inject, Injectable } from '@angular/core';
import type { LeaseGuarantee, LeaseGuaranteeDetails } from '../lease-guarantee';
import { LeaseDraft } from '../wizard/lease-draft.service';

/** The guarantee's part of the wizard's draft. */
@Injectable()
export class GuaranteeDraft {
  readonly #draft = inject(LeaseDraft);

  readonly guarantee = computed(() => this.#draft.lease().guarantee);
  readonly details = computed(() => this.guarantee().details);

  change(changes: Partial<LeaseGuarantee>): void {
    this.#draft.change({ guarantee: { ...this.guarantee(), ...changes } });
  }

  changeDetails(changes: LeaseGuaranteeDetails): void {
    this.change({ details: { ...this.details(), ...changes } });
  }

  /** What a partner has answered: nobody is asked about it on leaving. */
  followDetails(changes: LeaseGuaranteeDetails): void {
    this.#draft.follow({ guarantee: { ...this.guarantee(), details: { ...this.details(), ...changes } } });
  }
}
