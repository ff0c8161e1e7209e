/*
 * Lets the user publish a property on the site, open its pages and share its address. The
 * component doesn't save the switch itself: publish emits the change to the parent and starts a
 * countdown in timeLeft for the time the new page needs. The links and the address to share are
 * computed from the property, so they follow each new record. Facebook and Twitter are shared to
 * by opening a web address; Instagram goes through the device's share dialog or the clipboard.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, output, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, of, type Subscription, take, timer } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { PlatformService } from '#core/environment/platform.service';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { copyToClipboard } from '#core/utils/app-utils';
import { Device } from '#platform/device/device';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { Property } from '../../../property';
import type { QuickUpdate } from '../../opened-property';
import { getPropertyUrlShare } from '../../share-address';
import { postAddress, siteLinks, SocialShareType } from './site-links';

/** Seconds until the site has a new page. Social networks that read it earlier would store "not found" as preview. */
const PAGE_DELAY = 15;

/** A property's publication on the agency's site, with its links and the ways to share it. */
@Component({
  selector: 'property-site-detail',
  imports: [DetailsCardComponent, LowerCasePipe, SafeHtmlPipe, SwitchFieldComponent, TranslatePipe],
  templateUrl: './property-site-detail.component.html',
  styleUrls: ['../card-body.css', '../markup.css', './property-site-detail.component.css'],
})
export class PropertySiteDetailComponent {
  readonly property = input.required<Property>();
  readonly readonly = input(false);
  readonly updatePropertyField = output<QuickUpdate>();

  readonly #device = inject(Device);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /**
   * The running countdown, kept so that a new switch or the end of the component can stop it.
   */
  #countdown?: Subscription;

  /**
   * Undefined until the parameters are read, and also after a failure. Without the catch, reading
   * the signal after an error would throw in the template.
   */
  protected readonly parameters = toSignal(
    inject(ParametersService)
      .getParameters()
      .pipe(catchError(() => of(undefined))),
  );
  /**
   * The inject call works inside the callback because filter runs it at once, while the field is
   * being initialised.
   */
  protected readonly networks = Object.values(SocialShareType).filter(
    (kind) => kind !== SocialShareType.Instagram || inject(PlatformService).isInstalledApp,
  );
  protected readonly links = computed(() => siteLinks(this.property()));
  protected readonly address = computed(() => getPropertyUrlShare(this.property()));
  protected readonly timeLeft = signal(0);

  constructor() {
    inject(DestroyRef).onDestroy(() => this.#countdown?.unsubscribe());
  }

  protected publish(value: boolean): void {
    this.updatePropertyField.emit({ field: 'site_publish', value });
    // Stops the earlier countdown first. If the user switched off and on again, two timers would
    // otherwise lower timeLeft together, and it would run below 0.
    this.#countdown?.unsubscribe();
    this.timeLeft.set(value ? PAGE_DELAY : 0);
    if (!value) return;
    // Ticks 15 times, the first after a second, and then completes, so timeLeft goes from 15 to
    // exactly 0.
    const seconds = timer(1000, 1000).pipe(take(PAGE_DELAY));
    this.#countdown = seconds.subscribe(() => this.timeLeft.update((left) => left - 1));
  }

  /** Opens the property as visitors see it, with the whole text. */
  protected showSiteDescription(): void {
    void this.#navigation.openModal('NetworkPropertyPage', { property: this.property() }, MEDIUM);
  }

  protected open(address: string): void {
    this.#device.openInSystem(address);
  }

  protected async socialNetworkShare(kind: SocialShareType): Promise<void> {
    const [url, title] = [this.address(), this.property().site_title];
    // From here on the kind is Instagram; the early return also narrows the type to the two that
    // postAddress accepts.
    if (kind !== SocialShareType.Instagram) return this.open(postAddress(kind, url, title));
    // Instagram has no address for sharing: use the system's share dialog, or copy the link.
    if (this.#device.canShare) return this.#device.share({ title, text: title, url });
    // If copying fails the notice is left out, but Instagram opens all the same.
    if (await copyToClipboard(url)) this.#notices.show('property_link_copied');
    this.open('https://www.instagram.com/');
  }
}
