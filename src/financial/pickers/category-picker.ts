import { inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import type { ResultOf } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import type { PopoverOptions } from '#core/navigation/overlays.service';
import { FinancialCategoriesService } from '../financial-categories.service';
import type { CategoryChoiceOptions } from '../names';

/**
 * Reads the categories when a form opens, and returns a function that lets the user choose among them. After a failure
 * the picker reads them itself.
 */
export function categoryPicker(): (
  options: CategoryChoiceOptions,
  place: PopoverOptions,
) => Promise<ResultOf<'TransactionCategoriesComponent'> | undefined> {
  const [navigation, service] = [inject(Navigation), inject(FinancialCategoriesService)];
  const known = rxResource({ stream: () => service.getList() });
  return async (options, place) => {
    const categories = known.hasValue() && !known.isLoading() ? known.value() : undefined;
    const params = { ...options, ...(categories && { categories }) };
    const chosen = await navigation.openPopover('TransactionCategoriesComponent', params, place);
    // The user may have added one.
    known.reload();
    return chosen;
  };
}
