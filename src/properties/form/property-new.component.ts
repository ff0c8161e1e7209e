/*
 * Loads the record and the form's setup side by side and shows the form once both have arrived,
 * with a placeholder or a failure message until then. The inputs choose between fetching a known
 * property, copying a given one and starting a blank one. Each of these goes through `toForm`, so
 * the form gets a value for every field.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { forkJoin, map, type Observable, of } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { RequestError } from '#core/requests/request-error';
import { commonRefusals } from '#core/requests/server-refusals';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PropertiesService } from '../properties.service';
import { fillProperty, isValidDbId, type Property } from '../property';
import { FormSetupService } from './form-setup.service';
import { copyOf, toForm } from './property-changes';
import { PropertyFormComponent } from './property-form.component';

/** Opens the form with a blank property, a copy, or the present record of a known one. */
@Component({
  selector: 'property-new',
  imports: [PageHeaderComponent, PropertyFormComponent, TranslatePipe],
  template: `
    @if (opened.hasValue()) {
      @let form = opened.value();
      <property-form [property]="form.property" [setup]="form.setup" [isNew]="!isEdit()" />
    } @else {
      <page-header [title]="(isEdit() ? 'edit_property' : 'add') | translate" />
      @if (failure(); as key) {
        <div class="failed" role="alert">
          <p>{{ key | translate }}</p>
          @if (key === 'property_form_load_error') {
            <button type="button" class="button" (click)="opened.reload()">{{ 'try_again' | translate }}</button>
          }
        </div>
      } @else {
        <div class="shapes spinner" aria-busy="true"><i></i><i></i><i></i><i></i></div>
      }
    }
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
    .failed {
      padding: 48px 24px;
      color: var(--ink-second);
      text-align: center;
    }
    .shapes {
      display: grid;
      gap: 12px;
      padding: 32px;
    }
    i {
      block-size: var(--field-height);
      border-radius: var(--corner);
      background: var(--field);
    }
  `,
})
export class PropertyNewComponent {
  /**
   * The keys of the property to edit, used if no `property` is given. `_id` or `dbId` alone
   * doesn't open it for editing, because `isEdit` looks at `form_type`, `code` and `property`.
   */
  readonly _id = input('');
  readonly dbId = input<string | number>('');
  readonly code = input<string | number>('');
  readonly form_type = input<'edit'>();
  readonly property = input<Property>();
  readonly clone = input(false);
  readonly propertyType = input<'building'>();
  readonly screen = inject<Screen<Property>>(Screen);

  readonly #properties = inject(PropertiesService);
  readonly #setup = inject(FormSetupService);
  /**
   * `clone` outweighs the rest: a given property is edited without it and copied with it.
   */
  protected readonly isEdit = computed(() => !this.clone() && !!(this.form_type() || this.code() || this.property()));
  /**
   * Without `params` the resource loads once, and changed inputs don't start it again; `reload`
   * does. `forkJoin` fails as soon as one of the two reads fails.
   */
  protected readonly opened = rxResource({
    stream: () =>
      forkJoin({ record: this.#record(), setup: this.#setup.read() }).pipe(
        map(({ record, setup }) => ({ setup, property: toForm(record, setup) })),
      ),
  });
  /**
   * Empty during a reload, so the placeholder replaces the message. Errors without a status count
   * as 0 and, like a 500, lead to the general key, the only one with a button to try again.
   */
  protected readonly failure = computed(() => {
    const error = this.opened.error();
    if (!error || this.opened.isLoading()) return '';
    const status = error instanceof RequestError ? error.status : 0;
    return { 403: 'property_update_error_permission', 404: 'property_gone' }[status] ?? 'property_form_load_error';
  });

  /** A copy whose site description is made of its description again, if it was the same. */
  #copyOf(given: Property): Property {
    // `buildPropertyToSave` fills in only an empty site description, and only without a valid
    // `db_id`, which `copyOf` doesn't take over.
    const copy = copyOf(given);
    return { ...copy, site_description: copy.site_description === copy.description ? '' : copy.site_description };
  }

  #record(): Observable<Property> {
    const given = this.property();
    // The country stays blank so that `toForm` takes the one from the agency's parameters.
    if (!this.isEdit())
      return of(
        given ? this.#copyOf(given) : fillProperty({ country: '', building: this.propertyType() === 'building' }),
      );
    // A given property supplies only its keys here; its other values are not used, as the record
    // is fetched.
    const { _id, code, db_id } = given ?? { _id: this._id(), code: this.code(), db_id: this.dbId() };
    // Read access becomes a 403, which `failure` shows as a missing permission, without a button
    // to try again.
    return this.#properties.getProperty(_id, String(code), isValidDbId(db_id) ? db_id : null).pipe(
      map(({ property, accessLevel }) => {
        // The user couldn't save the form.
        if (accessLevel === 'read') throw new RequestError(403, commonRefusals.notPermitted);
        return property;
      }),
    );
  }
}
