/*
 * Derives what the template shows from the advert's portal name and addresses, and reports the
 * user's wishes to the parent through outputs, without saving anything itself. Opening the
 * portal's authorization page sets a flag, after which a focus of the window tells the parent that
 * the user is back.
 */
import { afterRenderEffect, Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { Device } from '#platform/device/device';
import { settings } from '#platform/settings';
import { type Advert, BY_CLIENT_CODE } from '../../advert';
import { CopyButtonComponent } from '../../copy-button.component';
import { SECTION_PARTS } from '../../form/section-parts';

/** Portals whose support must enter the address for leads, with their contact data. */
const SUPPORT: Record<string, { number: string; prefix: string }[] | undefined> = {
  ZAP: [
    { number: '(11) 4005-9111', prefix: '+55' },
    { number: '0800-940-9111', prefix: '' },
  ],
  VivaReal: [{ number: '(11) 3150-4646', prefix: '+55' }],
};

/** Connects an advert to its portal: shows the feed's address, and switches the leads on or off. */
@Component({
  selector: 'advert-connection',
  imports: [CopyButtonComponent, SECTION_PARTS],
  templateUrl: './advert-connection.component.html',
  styleUrl: '../../form/section.css',
  host: { '(window:focus)': 'onReturn()' },
})
export class AdvertConnectionComponent {
  readonly advert = input.required<Advert>();
  readonly advertCreated = input(false);
  readonly showLoading = input(false);
  readonly switchLeads = output<boolean>();
  readonly updatePortalData = output<void>();
  /** Emits when the user returns from the portal's authorization page. */
  readonly backFromPortal = output<void>();

  readonly #device = inject(Device);
  protected readonly calls = inject(PhoneCallService);
  /**
   * Set once the authorization page has been opened, so that ordinary changes of window before
   * that emit nothing.
   */
  #authorizing = false;
  /**
   * Undefined for a portal that isn't in the table.
   */
  protected readonly support = computed(() => SUPPORT[this.advert().name]);
  protected readonly help = computed(() => settings.portalHelpUrls[this.advert().name]);
  protected readonly hasPortalData = computed(() => BY_CLIENT_CODE.includes(this.advert().name));
  /**
   * The keys become the labels. An address that is empty or missing is left out, so an advert that
   * has only `xml_url` yields one entry.
   */
  protected readonly addresses = computed(() => {
    const { xml_url, lead_callback_url } = this.advert();
    return Object.entries({ advert_xml_url: xml_url, advert_lead_callback_url: lead_callback_url }).flatMap(
      ([label, url]) => (url ? { label, url } : []),
    );
  });

  constructor() {
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Runs after rendering, when the host has its place on the page, and again when
    // `advertCreated` changes. It brings the addresses of a new advert into view.
    afterRenderEffect(() => this.advertCreated() && host.scrollIntoView());
  }

  protected openMercadoLivreAuth(url: string): void {
    this.#authorizing = true;
    this.#device.openInSystem(url);
  }

  protected openAdvertChat(page: string): void {
    this.#device.openInSystem(page);
  }

  /**
   * The focus event doesn't tell where the user comes from, so the flag decides. It stays set, and
   * each later focus emits again, which lets the parent notice an authorization finished only on a
   * second visit.
   */
  protected onReturn(): void {
    if (this.#authorizing) this.backFromPortal.emit();
  }
}
