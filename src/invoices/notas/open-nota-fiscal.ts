import type { ParamsOf } from '#core/navigation/names';
import type { Navigation } from '#core/navigation/navigation.service';

const FORM = { style: 'modal-tablet-full-screen modal-desktop-medium-size', closeOnOutside: false };

/** Resolves with whether the service invoice was changed. */
export async function openNotaFiscal(
  navigation: Navigation,
  params: ParamsOf<'NotaFiscalFormComponent'>,
): Promise<boolean> {
  return !!(await navigation.openModal('NotaFiscalFormComponent', params, FORM));
}
