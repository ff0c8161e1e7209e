/*
 * Holds a card's space on the home page and replaces a placeholder with the real card. An observer
 * sets #inSight, which gives the resource a name to load; an effect then takes the loaded class
 * and creates the component in the view container. Until that point the template shows a home-card
 * fed by `code`. The created card reads its inputs from Dashboard and the item, and its outputs go
 * back to Dashboard.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  inputBinding,
  outputBinding,
  reflectComponentType,
  resource,
  signal,
  type Type,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import { declaredInputs } from '#core/navigation/declared-inputs';
import type { DashboardItem } from '#core/user/user-profile';
import type { CardData } from './card-data';
import { cardLoaders } from './card-loaders';
import { Dashboard } from './dashboard';
import { type CardName, kindOf, RankingDealStateEnum } from './dashboard-items';
import { HomeCardComponent } from './home-card.component';

/** Reserves a card's space, and creates the card once that space scrolls into view. */
@Component({
  selector: 'li[cardPlace]',
  imports: [HomeCardComponent],
  template: `
    @if (!card.hasValue()) {
      <home-card [name]="name()" [data]="code" />
    }
    <ng-container #place />
  `,
  styles: `
    :host {
      container: card / inline-size;
      display: grid;
      grid-template: minmax(0, 1fr) / minmax(0, 1fr);
      block-size: var(--card-height);
    }
    :host(.low) {
      block-size: calc((var(--card-height) - var(--gap)) / 2);
    }
    /* The card only grows when the user opens "more". */
    :host(:has(.more[aria-expanded='true'], view-more > [aria-expanded='true'])) {
      block-size: auto;
      min-block-size: var(--card-height);
    }
    @media print {
      /* Cards load when they scroll into view, and printing can't wait for them. */
      :host(:has(.shapes)) {
        display: none;
      }
    }
  `,
  host: { class: 'dashboard-card', 'data-print-as-shown': '', '[class.low]': 'low()', '[attr.data-card]': 'name()' },
})
export class CardPlaceComponent {
  readonly item = input.required<DashboardItem>({ alias: 'cardPlace' });

  readonly #dashboard = inject(Dashboard);
  /**
   * Goes to true once and never back, so a card stays when it is scrolled out of view.
   */
  readonly #inSight = signal(false);
  protected readonly place = viewChild.required('place', { read: ViewContainerRef });
  protected readonly name = computed(() => this.item().name as CardName);
  protected readonly low = computed(() => kindOf(this.name()).low);
  /**
   * While the params are undefined the resource stays idle, so nothing is imported for a card that
   * hasn't been seen.
   */
  protected readonly card = resource({
    params: () => (this.#inSight() ? this.name() : undefined),
    loader: ({ params }) => cardLoaders[params](),
  });
  /**
   * Presents the import of the card's code as if it were card data, so the placeholder can show
   * loading, failure and a retry. It counts as loading even before the card is in sight.
   */
  protected readonly code: CardData = {
    value: () => undefined,
    loading: () => !this.card.error(),
    failed: () => !!this.card.error(),
    reload: () => this.card.reload(),
  };
  /** Each card only gets the inputs that it declares. */
  readonly #inputs = computed((): Record<string, unknown> => ({
    user: this.#dashboard.user(),
    accountType: this.#dashboard.accountType(),
    kavoriNews: this.#dashboard.kavoriNews(),
    showAll: this.item().config?.['show_all'] === true,
    segmentDealState:
      this.item().config?.['segment'] ?? this.#dashboard.rankingInterest() ?? RankingDealStateEnum.Sales,
  }));

  constructor() {
    const watch = new IntersectionObserver((seen) => seen.some((one) => one.isIntersecting) && this.#inSight.set(true));
    watch.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => watch.disconnect());
    effect(() => {
      // hasValue is asked first, because reading the value of a failed resource throws.
      const card = this.card.hasValue() ? this.card.value() : undefined;
      // #createCard reads the item and the inputs. Tracked, a change in them would run the effect
      // again and add a second card beside the first.
      if (card) untracked(() => this.#createCard(card));
    });
  }

  #createCard(card: Type<unknown>): void {
    // Keyed by output name. A card that declares another output needs an entry here, since the
    // lookup below assumes a match.
    const listeners: Record<string, (value: number) => void> = {
      setToggle: () => this.#dashboard.updateShowAllField(this.item()),
      setCurrentSegment: (segment) => this.#dashboard.updateRankingInterestField(this.item(), segment),
    };
    const outputs = reflectComponentType(card)!.outputs.map(({ templateName }) => templateName);
    // The inputs are bound as functions that read #inputs anew, so the card follows later changes
    // without being created again.
    this.place().createComponent(card, {
      bindings: [
        ...declaredInputs(card, this.#inputs()).map((name) => inputBinding(name, () => this.#inputs()[name])),
        ...outputs.map((name) => outputBinding(name, listeners[name]!)),
      ],
    });
  }
}
