import { computed, inject, Injectable } from '@angular/core';
import type { LeaseGuarantee, LeaseGuaranteeDetails } from '../lease-guarantee';
import { LeaseDraft } from '../wizard/lease-draft.service';

/** Reads and changes the guarantee in `LeaseDraft`. */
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

  /** Applies a partner's answer, which the user need not confirm on closing. */
  followDetails(changes: LeaseGuaranteeDetails): void {
    this.#draft.follow({ guarantee: { ...this.guarantee(), details: { ...this.details(), ...changes } } });
  }
}
