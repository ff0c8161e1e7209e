/*
 * Serves as both a card and the modal that the card opens, chosen by an input. As a card it shows
 * one text, shortened if it is long; its button opens the same class again with the full texts. As
 * a modal it shows the description and the house rules in full, and for some properties a button
 * that checks an integration before it opens a further form. That check is asynchronous, so its
 * result is dropped if the component has been destroyed meanwhile.
 */
import { Component, computed, DestroyRef, inject, injectAsync, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { LinkifyPipe } from '#core/pipes/linkify.pipe';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { Property } from '../../property';
import { shortened, TEXT_LIMIT, WHOLE } from './property-facts';

/** A card with the beginning of a long text, which opens the whole text as a modal. */
@Component({
  selector: 'property-description',
  imports: [DetailsCardComponent, LinkifyPipe, PageHeaderComponent, SafeHtmlPipe, TranslatePipe],
  template: `
    @if (componentType() === 'modal') {
      <page-header back [title]="(description() ? 'description' : 'house_rules') | translate" />
      <div class="body whole">
        @if (description()) {
          <div id="modal-description-content" class="markup" [innerHTML]="description() | linkify | safeHtml"></div>
          @if (property()?.alternative_code === 'Órulo') {
            <p class="line">
              <button
                type="button"
                class="button capitals"
                [disabled]="oruloDetailsSpinner()"
                (click)="getOruloPropertyDatails()"
              >
                {{ 'orulo_details_button' | translate }}
              </button>
              @if (oruloDetailsSpinner()) {
                <span class="spinner"></span>{{ 'orulo_button_description' | translate }}
              }
            </p>
          }
        }
        @if (houseRules()) {
          <div id="modal-house-rules-content" class="markup" [innerHTML]="houseRules() | linkify | safeHtml"></div>
        }
      </div>
    } @else {
      <details-card [heading]="(houseRules() ? 'house_rules' : 'description') | translate">
        <div class="body">
          <div class="markup" [innerHTML]="beginning() | safeHtml"></div>
          @if (isCut()) {
            <button type="button" class="text-link" (click)="showMore()">{{ 'view_more' | translate }}</button>
          }
        </div>
      </details-card>
    }
  `,
  styleUrls: ['./card-body.css', './markup.css'],
  styles: `
    .body.whole {
      gap: 16px;
      padding-block: 16px 24px;
    }
    p.line {
      align-items: center;
    }
  `,
})
export class PropertyDescriptionComponent {
  /**
   * The default matters: showMore passes no type, so the opened instance becomes the modal. A
   * parent that wants the card must ask for 'component'.
   */
  readonly componentType = input<'modal' | 'component'>('modal');
  readonly description = input('');
  readonly houseRules = input('');
  /** The site's description, which is shown whole. */
  readonly siteDescription = input('');
  /**
   * Needed only by the modal's integration button, which appears when there is a description and
   * the alternative code matches. The card just passes it on.
   */
  readonly property = input<Property>();

  /**
   * Loaded at the first press of the integration button, so readers who never press it don't fetch
   * this service.
   */
  readonly #integrations = injectAsync(() =>
    import('#integrations/integrations.service').then((m) => m.IntegrationsService),
  );
  readonly #navigation = inject(Navigation);
  readonly #life = inject(DestroyRef);
  readonly #notices = inject(NoticeService);

  /**
   * House rules win over the description here and in the card's heading. The modal's title goes
   * the other way and names the description first, because the modal can show both.
   */
  protected readonly text = computed(() => this.houseRules() || this.description());
  /**
   * Counts markup as well as visible characters, with the same limit as shortened, so the button
   * appears exactly when text was cut. A text of 500 characters is shown whole; one of 501 is cut
   * to at most 497 plus three dots.
   */
  protected readonly isCut = computed(() => this.text().length > TEXT_LIMIT);
  /**
   * The site's description is used only when both other texts are empty, since shortened returns
   * an empty text unchanged. It doesn't pass through shortened, and isCut ignores it, so it gets
   * no button.
   */
  protected readonly beginning = computed(() => shortened(this.text()) || this.siteDescription());
  protected readonly oruloDetailsSpinner = signal(false);

  protected showMore(): void {
    // Passes the full texts, not the shortened one, and both of them, so the modal can show more
    // than the card did.
    const params = { description: this.description(), houseRules: this.houseRules(), property: this.property() };
    void this.#navigation.openModal(PropertyDescriptionComponent, params, WHOLE);
  }

  /** Reads more details of the building from the partner network, for users who have signed in there. */
  protected async getOruloPropertyDatails(): Promise<void> {
    // Also disables the button in the template, so a second press can't start another check while
    // this one runs.
    this.oruloDetailsSpinner.set(true);
    // A failed import, a failed request and a stream that ends without a value all reject, and all
    // become undefined here. The code below then treats them like an inactive integration, and the
    // spinner is still switched off.
    const integrations = await this.#integrations()
      .then((service) => firstValueFrom(service.getIntegrations('orulo')))
      .catch(() => undefined);
    this.oruloDetailsSpinner.set(false);
    // The user may have left while the request ran. Without this check a notice or a modal would
    // appear over an unrelated page.
    if (this.#life.destroyed) return;
    if (!integrations?.orulo?.active) return this.#notices.error('property_orulo_unavailable');
    // The assertion rests on the template: the button exists only if the property is present with
    // a matching alternative code.
    const params = { property: this.property()! };
    await this.#navigation.openModal('PropertyOruloFormComponent', params, { style: 'modal-tablet-full-screen' });
  }
}
