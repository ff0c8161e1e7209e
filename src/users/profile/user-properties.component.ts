/*
 * Shows the paged list of a user's properties with a count above it, and opens a property's page
 * when its row is chosen. The list is created and owned by the parent, which also decides whether
 * it may load; this component reads its count and hands the list on to the long list for its rows.
 */
import { DecimalPipe } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { PropertyItemComponent } from '#properties/inputs/property-item.component';
import type { Property } from '#properties/property';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { PagedList } from '#widgets/lists/paged-list';

/** The properties that the user is linked to, for example as their listing broker. */
@Component({
  selector: 'user-properties',
  imports: [DecimalPipe, ListRowDirective, LongListComponent, PluralizePipe, PropertyItemComponent, TranslatePipe],
  template: `
    @if (properties().count(); as count) {
      <p>{{ count | number: '' : locale() }} {{ 'property' | pluralize: count | translate }}</p>
    }
    <long-list
      inPage
      readsOnTap
      failedText="error_get_properties"
      [label]="'properties' | translate"
      [rows]="properties()"
      (opened)="openPropertyDetails($event)"
    >
      <property-item *listRow="let property of properties()" inRow notAllowMultiple [property]="property" />
    </long-list>
  `,
  styles: `
    :host {
      display: block;
      background: var(--card);
    }
    p {
      margin: 0;
      padding: 12px 16px 4px;
      color: var(--ink-second);
      font-weight: 550;
    }
    property-item {
      flex: 1;
      min-inline-size: 0;
    }
    @media (min-width: 720px) {
      :host {
        max-inline-size: 816px;
        margin: 20px 32px;
        overflow: clip;
        border: 1px solid var(--line);
        border-radius: var(--corner-card);
      }
    }
  `,
})
export class UserPropertiesComponent {
  /**
   * The template tests the count for truth, so neither a count of 0 nor an undefined one shows the
   * line above the list.
   */
  readonly properties = input.required<PagedList<Property>>();

  readonly #navigation = inject(Navigation);
  /**
   * Keeps the function rather than its result. The template calls it while rendering, so the count
   * is formatted with the locale of that moment.
   */
  protected readonly locale = inject(TextsService).locale;

  /**
   * Passes on the three values that identify the property instead of the row itself, with db_id
   * under the parameter name propertyDbId. Nothing waits for the navigation to end.
   */
  protected openPropertyDetails({ db_id, code, database }: Property): void {
    void this.#navigation.push('properties-page', { propertyDbId: db_id, code, database });
  }
}
