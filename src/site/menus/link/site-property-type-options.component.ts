/*
 * Offers three selections that each write their part of the search into the `queryParams` model.
 * The choices "none" and "all" exist only on the screen: they are stored as an empty string, and
 * an empty or absent value is shown as them again. An order is stored together with its direction.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of } from 'rxjs';
import { PropertyTypeService } from '#settings/property-type.service';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { PropertyOrderOption } from '../../settings/property-order';
import type { SiteLinkQueryParams } from '../site-menu';
import { chosenOrder } from './link-rules';

/** Selects the stage, type and order of a link's search. */
@Component({
  selector: 'site-property-type-options',
  imports: [SelectFieldComponent, TranslatePipe],
  template: `
    <select-field
      [label]="'stage' | translate"
      [items]="stages"
      [value]="queryParams().stage || 'none'"
      (chosen)="set({ stage: $event.name === 'none' ? '' : $event.name })"
    />
    <select-field
      [label]="'order' | translate"
      [items]="propertyOrder()"
      [disabled]="!propertyOrder().length"
      [value]="order()?.name ?? null"
      (chosen)="set({ order: $event.value, direction: $event.order })"
    />
    <select-field
      [label]="'property_type' | translate"
      [items]="types()"
      [value]="queryParams().property_type || 'all'"
      (chosen)="set({ property_type: $event.name === 'all' ? '' : $event.name })"
    />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      gap: 12px;
    }
  `,
})
export class SitePropertyTypeOptionsComponent {
  readonly queryParams = model.required<SiteLinkQueryParams>();
  readonly propertyOrder = input<readonly PropertyOrderOption[]>([]);
  readonly changeUrl = output();

  /**
   * If the types can't be loaded, the list stays empty and "all" is the only choice. Without the
   * `catchError`, reading this signal would throw and break the template.
   */
  readonly #types = toSignal(
    inject(PropertyTypeService)
      .getPropertyTypes()
      .pipe(catchError(() => of([]))),
    { initialValue: [] },
  );
  protected readonly stages = ['none', 'launch', 'pre_launch', 'in_construction', 'ready'];
  protected readonly types = computed(() => ['all', ...this.#types().map(({ type }) => type)]);
  /**
   * An order that is no longer offered still gets a name here, namely its key. Undefined if the
   * search has no order and none of the options is the default.
   */
  protected readonly order = computed(() => chosenOrder(this.queryParams(), this.propertyOrder()));

  protected set(changes: SiteLinkQueryParams): void {
    this.queryParams.update((query) => ({ ...query, ...changes }));
    // Emitted after the update, so that listeners read the changed search.
    this.changeUrl.emit();
  }
}
