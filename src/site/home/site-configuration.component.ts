/*
 * Joins the two pages of the site editor, which are saved in different ways. The home page is a
 * draft: adding or deleting a section and editing the button only change it, until save() asks the
 * draft to store everything. The property page has no such step: each choice joins a queue of
 * requests, and a failed one returns to the last value that the server accepted. Modals are
 * imported when they are opened, and their results are put into the draft, except for the texts,
 * which their modal saves itself.
 */
import { CdkScrollable } from '@angular/cdk/scrolling';
import {
  afterNextRender,
  Component,
  computed,
  type ElementRef,
  inject,
  Injector,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE, MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { SiteDetailsPageService } from './site-details-page.service';
import { SitePage } from './site-enums';
import { SiteMedia } from './cards/site-media.service';
import { HomeDraft } from './home-draft.service';
import { withNewSection, withSections } from './home-rules';
import { HomeSitePageComponent } from './home-site-page.component';
import { PropertyDetailsSitePageComponent } from './property-details-site-page.component';
import { sectionTitles } from './sections/section-rules';

const HOME = String(SitePage.Home);

/** Edits the look of the agency's site: its home page and the page of a property. */
@Component({
  selector: 'site-configuration',
  imports: [
    CdkScrollable,
    FormFrameComponent,
    HomeSitePageComponent,
    PageHeaderComponent,
    PropertyDetailsSitePageComponent,
    ReadingNoteComponent,
    SupportHelperComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  templateUrl: './site-configuration.component.html',
  styleUrl: './site-configuration.component.css',
  providers: [HomeDraft],
})
export class SiteConfigurationComponent {
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #detailsPage = inject(SiteDetailsPageService);
  readonly #injector = inject(Injector);
  readonly #titleOf = sectionTitles();
  protected readonly refusal = refusalKeys();
  protected readonly media = inject(SiteMedia);
  /**
   * Provided by this component, so each editor has its own draft, which its child components can
   * inject and which ends with it.
   */
  protected readonly draft = inject(HomeDraft);
  private readonly content = viewChild.required<ElementRef<HTMLElement>>('content');

  protected readonly pages = [
    { value: HOME, name: 'site_home_page' },
    { value: String(SitePage.PropertyDetails), name: 'site_property_page' },
  ];
  protected readonly page = signal(HOME);
  protected readonly isHome = computed(() => this.page() === HOME);

  protected readonly details = rxResource({ stream: () => this.#detailsPage.getSitePropertyDetails() });
  /**
   * Holds what the server last accepted, while propertyDetails holds what the user has chosen.
   * Both start from the same answer, are undefined until it arrives, and start again if it is read
   * anew.
   */
  readonly #storedDetails = linkedSignal(() => (this.details.hasValue() ? this.details.value() : undefined));
  protected readonly propertyDetails = linkedSignal(() => (this.details.hasValue() ? this.details.value() : undefined));
  /**
   * The end of the queue of saves. Each link handles the failure of its own request, so one
   * refused save doesn't hold up the next.
   */
  #detailsSent = Promise.resolve();

  protected async save(): Promise<void> {
    if (await this.draft.save()) return this.#notices.show('site_saved');
    // If no save was stopped by a mistake, there is no faulty card to look for, so the page stays
    // where it is.
    if (!this.draft.attempts()) return;
    this.page.set(HOME);
    // After a change of page the cards may not be drawn yet, so the search waits for the next
    // render. Each card sets the faulty class on itself; the first match in page order is centred,
    // and without a match nothing scrolls.
    this.#whenDrawn((content) => content.querySelector('card-section.faulty')?.scrollIntoView({ block: 'center' }));
  }

  /** Saves one choice after the other, so that the last one is kept. */
  protected updateSitePropertyDetails(): void {
    // Kept in a constant because the user may choose again before this request has its turn.
    const chosen = this.propertyDetails()!;
    this.#detailsSent = this.#detailsSent.then(async () => {
      try {
        await firstValueFrom(this.#detailsPage.updateSitePropertyDetails(chosen));
        this.#storedDetails.set(chosen);
        this.#notices.show('site_saved');
      } catch (error) {
        // Goes back only if nothing newer was chosen. With A stored and B refused, the page
        // returns to A; but if C was chosen meanwhile, C stays visible and its own request
        // follows.
        if (this.propertyDetails() === chosen) this.propertyDetails.set(this.#storedDetails());
        this.#notices.error(this.refusal(error, 'site_settings_updated_error'));
      }
    });
  }

  protected async addSection(): Promise<void> {
    const { NewCardModalComponent } = await import('./sections/new-card-modal.component');
    const section = this.draft.siteConfiguration()!.sections;
    const added = await this.#navigation.openModal(NewCardModalComponent, { section }, MEDIUM);
    if (!added) return;
    this.draft.change((home) => withNewSection(home, added));
    // Waits for the render because scrollHeight would otherwise still be the height without the
    // new card.
    this.#whenDrawn((content) => content.scrollTo({ left: 0, top: content.scrollHeight, behavior: 'smooth' }));
  }

  protected async onDeleteSection(index: number): Promise<void> {
    const params = { title: this.#titleOf(this.draft.siteConfiguration()!.sections[index]!) };
    const question = { title: 'site_section_delete', message: 'site_section_delete_text', params };
    // toSpliced returns a new list and leaves the draft's own list untouched: removing index 1 of
    // three sections keeps the first and the third.
    if (await this.#dialogs.confirmDeletion(question))
      this.draft.change((home) => withSections(home, home.sections.toSpliced(index, 1)));
  }

  protected async openSiteHomeButtonModal(): Promise<void> {
    const { SiteHomeButtonModalComponent } = await import('./button/site-home-button-modal.component');
    const params = { button: this.draft.siteConfiguration()!.home_button, site_params: this.draft.siteParams() };
    const edited = await this.#navigation.openModal(SiteHomeButtonModalComponent, params, LARGE);
    // The result is spread over the home page, so only the fields it contains are replaced. A
    // modal closed without a result changes nothing.
    if (edited) this.draft.change((home) => ({ ...home, ...edited }));
  }

  protected async openTexts(): Promise<void> {
    const { SiteConfigurationModalComponent } = await import('./texts/site-configuration-modal.component');
    // Only the layout is handed over, taken from the draft, so the modal reads the texts from the
    // server itself.
    const site_params = { site_layout: this.draft.layout() };
    if (await this.#navigation.openModal(SiteConfigurationModalComponent, { site_params }, MEDIUM))
      this.#notices.show('site_texts_saved');
  }

  #whenDrawn(work: (content: HTMLElement) => void): void {
    // afterNextRender needs an injection context, which no longer exists in an event handler or
    // after an await, so the injector is passed explicitly. The content element is looked up
    // inside the callback, when it has been drawn.
    afterNextRender(() => work(this.content().nativeElement), { injector: this.#injector });
  }
}
