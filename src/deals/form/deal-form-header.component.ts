import { Component, computed, inject, input, model, signal, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { RadioGroupComponent, type RadioOption } from '#widgets/fields/radio-group.component';
import { type Deal, withInterest } from '../deal';
import { type DealInterest, DealStatus, dealStatus, type PipelineType } from '../deal-enums';
import { ContactLinkComponent, type LinkedContact } from './contact-link.component';
import { withContact } from './deal-draft';
import { DealParticipantsComponent } from './deal-participants.component';

/** The contact of the deal, the interest and the participants. */
@Component({
  selector: 'deal-form-header',
  imports: [ContactLinkComponent, DealParticipantsComponent, RadioGroupComponent, TranslatePipe],
  template: `
    <div [class.mdc-text-field--invalid]="warns()">
      <contact-link
        [label]="('contact' | translate) + (pipelineType() === 'default' ? ' *' : '')"
        [name]="name()"
        [picture]="deal().contact?.image_url"
        [removeLink]="removeLink()"
        (chosen)="link($event)"
      />
      @if (warns()) {
        <p class="contact-label-error" role="alert">
          <i class="icon" aria-hidden="true">warning</i>{{ 'field_required' | translate }}
        </p>
      }
    </div>
    @if (pipelineType() === 'default') {
      <radio-group
        segments
        [class.disabled]="isWon()"
        [label]="'interest' | translate"
        [options]="interests"
        [disabled]="isWon()"
        [value]="deal().interest"
        (valueChange)="interestSelected($event)"
      />
    }
    <deal-participants-form
      [participantsList]="deal().participants"
      (participantsListChange)="change({ participants: $event })"
    />
  `,
  styles: `
    :host {
      display: grid;
      gap: 12px;
    }
    .contact-label-error {
      display: flex;
      align-items: center;
      gap: 4px;
      margin: 4px 12px 0;
      color: var(--danger);
      font-size: 12px;
    }
    .icon {
      font-size: 16px;
    }
  `,
})
export class DealFormHeaderComponent {
  readonly deal = model.required<Deal>();
  readonly pipelineType = input<PipelineType>();
  readonly removeLink = input(true);
  /** Set after a save was refused because the contact is missing. */
  readonly alertField = input(false);

  private readonly participants = viewChild.required(DealParticipantsComponent);
  readonly #contacts = inject(ContactsService);
  readonly #texts = inject(TranslateUtils);
  readonly #removed = signal(false);
  protected readonly interests: RadioOption<DealInterest>[] = [
    { value: 'buy', name: 'buy' },
    { value: 'rent', name: 'rent' },
    { value: 'vacation_rental', name: 'vacation' },
  ];
  protected readonly isWon = computed(() => dealStatus(this.deal()) === DealStatus.win);
  protected readonly warns = computed(
    () => !this.deal().contact_id && (this.alertField() || (this.#removed() && this.pipelineType() === 'default')),
  );

  readonly #contact = computed(() => this.deal().contact);
  readonly #isNew = computed(() => !this.deal().db_id);
  /** Some callers only have the contact's key. */
  readonly #unnamed = rxResource({
    params: () => (this.#isNew() && this.#contact()?.name === '' ? this.#contact()! : undefined),
    stream: ({ params }) => this.#contacts.getContactWs('', params.db_id, params.contact_type as ContactKind),
  });
  protected readonly name = computed(() => {
    if (!this.deal().contact_id) return '';
    if (this.#unnamed.hasValue()) return contactName(this.#unnamed.value().contact);
    return (
      this.#contact()?.name || this.#texts.getTranslation(this.#unnamed.isLoading() ? 'loading' : 'contact_unseen')
    );
  });

  openDealParticipantsComponent(): void {
    void this.participants().addParticipants();
  }

  protected change(changes: Partial<Deal>): void {
    this.deal.update((deal) => ({ ...deal, ...changes }));
  }

  protected link(contact: LinkedContact | null): void {
    this.#removed.set(!contact);
    this.deal.update(({ user, ...deal }) => {
      // Clear `contact_manager`, which was chosen for the previous contact.
      const { contact_manager: _, ...responsible } = user ?? { db_id: '', name: '' };
      return withContact({ ...deal, user: user && responsible }, contact);
    });
  }

  protected interestSelected(kind: DealInterest | null): void {
    if (kind) this.deal.update((deal) => withInterest(deal, kind));
  }
}
