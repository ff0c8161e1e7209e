/*
 * Edits social network accounts as rows of a network choice and an account field. The blank last
 * row is at first only displayed. The first edit, addition or removal writes all displayed rows,
 * blank included, to the model through `#set`, and from then on `#hasBlank` keeps a second blank
 * from being appended.
 */
import {
  booleanAttribute,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  model,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { SocialNetworkEntry } from '#core/utils/contact-entries';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { focusNewField } from '#widgets/forms/focus-new-field';

const NETWORKS = [
  'Facebook',
  'Instagram',
  'LinkedIn',
  'Pinterest',
  'Skype',
  'TikTok',
  'Threads',
  'X',
  'Youtube',
] as const;
/**
 * Several rows may share this object. That works because `change` copies an entry instead of
 * altering it.
 */
const BLANK: SocialNetworkEntry = { name: NETWORKS[0], account: '' };

/** The contact's accounts in social networks. It opens with an empty row at the end; empty rows aren't saved. */
@Component({
  selector: 'social-network-input',
  imports: [InputFieldComponent, SelectFieldComponent, TranslatePipe],
  template: `
    @if (displayTitle()) {
      <h3>
        {{ 'social_network' | translate }}
        <button
          type="button"
          class="icon-button"
          [attr.aria-label]="'add_social_network' | translate"
          (click)="addSocialNetwork()"
        >
          <i class="icon" aria-hidden="true">add_circle_outline</i>
        </button>
      </h3>
    }
    @for (entry of rows(); track $index) {
      <div class="row">
        <select-field
          class="network"
          [items]="networks"
          [label]="'network' | translate"
          [value]="entry.name"
          (valueChange)="change($index, { name: $event ?? '' })"
        />
        <input-field
          class="grow"
          [label]="'network_account' | translate"
          [value]="entry.account"
          (valueChange)="change($index, { account: textOf($event) })"
        />
        @if ($first) {
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'add_social_network' | translate"
            (click)="addSocialNetwork()"
          >
            <i class="icon" aria-hidden="true">add_circle_outline</i>
          </button>
        } @else {
          <button
            type="button"
            class="icon-button"
            [attr.aria-label]="'remove_social_network' | translate"
            (click)="removeSocialNetwork($index)"
          >
            <i class="icon" aria-hidden="true">remove_circle_outline</i>
          </button>
        }
      </div>
    }
  `,
  styleUrl: './entry-rows.css',
  styles: `
    h3 {
      display: flex;
      align-items: center;
      justify-content: space-between;
    }
    .row > .network {
      flex: 0 1 168px;
    }
    @media (max-width: 719px) {
      .row > .network {
        flex-basis: 136px;
      }
    }
  `,
})
export class SocialNetworkInputComponent {
  readonly socialNetworks = model<readonly SocialNetworkEntry[] | null | undefined>([]);
  readonly displayTitle = input(false, { transform: booleanAttribute });
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);
  protected readonly networks = NETWORKS;
  /** Whether the list has the empty row in it, since the user's first change. */
  readonly #hasBlank = signal(false);
  /**
   * One stored account A shows as [A, blank]. Typing in the blank stores both rows, and the stored
   * list is then shown as it is. An empty or null model shows a blank whatever the flag says, so
   * there is at least one row.
   */
  protected readonly rows = computed(() => {
    const entries = this.socialNetworks() ?? [];
    return this.#hasBlank() && entries.length ? entries : [...entries, BLANK];
  });

  /**
   * Templates can't reach the global `String`, hence this method. Null and undefined become an
   * empty account.
   */
  protected textOf(value: FieldValue): string {
    return String(value ?? '');
  }

  /**
   * `changes` holds just the edited field, and the other keeps its value: { account: 'ann' } on a
   * blank row gives { name: 'Facebook', account: 'ann' }.
   */
  protected change(index: number, changes: Partial<SocialNetworkEntry>): void {
    this.#set(this.rows().map((entry, i) => (i === index ? { ...entry, ...changes } : entry)));
  }

  protected addSocialNetwork(): void {
    focusNewField(this.#host, this.#injector);
    // On an untouched list with one account this stores three rows: the account, the blank already
    // shown and the new one.
    this.#set([...this.rows(), BLANK]);
  }

  protected removeSocialNetwork(index: number): void {
    // Removing the blank from [A, blank] leaves [A], and the flag keeps the blank from coming
    // back.
    this.#set(this.rows().toSpliced(index, 1));
  }

  /**
   * Callers pass a list built from `rows`, which already includes the displayed blank. The flag
   * has to be set with it, or `rows` would append another one after each edit.
   */
  #set(entries: readonly SocialNetworkEntry[]): void {
    this.socialNetworks.set(entries);
    this.#hasBlank.set(true);
  }
}
