/*
 * Lays out a contact's configurable fields as foldable sections. The contact's form leads to the
 * field tree, from there to the keys of groups with something to show, and then to the rows that
 * the template draws. Which groups the user or a failed check has opened is held here and not in
 * the form, so folding never touches the contact's data.
 */
import { Component, computed, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { AddressFinderComponent } from './address-finder.component';
import { ContactFieldComponent } from './contact-field.component';
import type { ContactForm } from '../contact-rules';
import { isFolded, isShown, shownGroups } from './field-widget';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';

/** The configurable fields, with a card for each group. For a new contact only the main groups are open. */
@Component({
  selector: 'field-groups',
  imports: [AddressFinderComponent, ContactFieldComponent, FormSectionComponent, SeparateLineComponent],
  template: `
    @for (group of groups(); track group.key) {
      <form-section
        class="field-groups-container"
        [heading]="group.key === 'social_network' ? '' : group.key"
        [action]="group.folded ? 'fill_in' : ''"
        (act)="unfold(group.key)"
      >
        @if (group.key !== 'social_network') {
          <separate-line />
        }
        <div class="body" [class.collapsed]="group.folded">
          @if (!group.folded) {
            @if (group.key === 'group_address') {
              <address-finder [fields]="fields()" />
            }
            @for (row of group.rows; track $index) {
              <div class="row" [style.--columns]="row.length">
                @for (field of row; track field) {
                  <contact-field [field]="field" [contact]="contact()" />
                }
              </div>
            }
          }
        </div>
      </form-section>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    .body {
      display: grid;
      gap: 12px;
    }
    .collapsed {
      display: none;
    }
    .row {
      display: grid;
      grid-template-columns: repeat(var(--columns), minmax(0, 1fr));
      gap: 12px;
    }
    @media (max-width: 719px) {
      .row {
        grid-template-columns: minmax(0, 1fr);
      }
    }
  `,
})
export class FieldGroupsComponent {
  readonly contact = input.required<ContactForm>();
  readonly formType = input('add');

  /**
   * Remembers only groups that were opened by hand or because of errors; isFolded adds the ones
   * that start open.
   */
  readonly #unfolded = signal<ReadonlySet<string>>(new Set());
  protected readonly fields = computed(() => this.contact().fields as FieldTree<FieldGroups>);
  readonly #keys = computed(() => shownGroups(this.fields()().value()));
  protected readonly groups = computed(() =>
    this.#keys().map((key) => ({
      key,
      folded: isFolded(key, this.formType(), this.#unfolded()),
      rows: this.#rows(key),
    })),
  );

  /** Opens folded groups with errors. */
  unfoldFaults(): void {
    // The loop runs over the list as it was at the start, so groups that open on the way don't
    // disturb it. Only visible fields are in the rows, so an invalid hidden field opens nothing.
    for (const { key, folded, rows } of this.groups())
      if (folded && rows.flat().some((field) => field().invalid())) this.unfold(key);
  }

  /**
   * Puts a new set in the signal, because adding to the old one would leave the reference the same
   * and the groups wouldn't be computed again.
   */
  protected unfold(key: string): void {
    this.#unfolded.update((keys) => new Set(keys).add(key));
  }

  /**
   * Drops hidden fields, then rows that have none left. The template takes the number of columns
   * from the row's length, so a row of three with one hidden field gets two columns. The nodes
   * stay those of the form, so edits reach the right field although positions have shifted.
   */
  #rows(key: string): FieldTree<CustomField>[][] {
    const rows = this.fields()[key] as FieldTree<CustomField[][]>;
    return [...rows].map((row) => [...row].filter((field) => isShown(field().value()))).filter((row) => row.length);
  }
}
