import type { Observable } from 'rxjs';
import { LARGE } from '#core/navigation/modal-sizes';
import type { Navigation } from '#core/navigation/navigation.service';
import type { SitePopup } from './site-popup';

interface PopupForm {
  sitePopup: SitePopup;
  isNew: boolean;
  store: (popup: SitePopup) => Observable<unknown>;
}

/** Resolves with the stored pop-up. Loads the form and its editor only now. */
export async function openPopupForm(navigation: Navigation, params: PopupForm): Promise<SitePopup | undefined> {
  const { EditSitePopupComponent } = await import('./edit-site-popup.component');
  return navigation.openModal(EditSitePopupComponent, params, LARGE);
}
