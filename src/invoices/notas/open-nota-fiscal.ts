/*
 * Opens the nota fiscal form as a modal and turns what it closes with into a boolean, so closing
 * without a result counts as unchanged.
 */
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import type { ParamsOf } from '#core/navigation/names';
import type { Navigation } from '#core/navigation/navigation.service';

/** Resolves with whether the nota fiscal was changed. */
export async function openNotaFiscal(
  navigation: Navigation,
  params: ParamsOf<'NotaFiscalFormComponent'>,
): Promise<boolean> {
  return !!(await navigation.openModal('NotaFiscalFormComponent', params, MEDIUM_FORM));
}
