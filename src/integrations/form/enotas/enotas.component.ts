/*
 * Leads from a city to the traits of its city hall, on which the rest of the form depends.
 * Choosing a city stores it in the entry and then asks the provider for the traits; an entry that
 * already has a city does so at the start. The answer goes into a signal of the shared draft and
 * also adjusts the entry. A failure is sorted into an unsupported city or an unreachable provider.
 * For saving, the component offers its parent a check, the reason for a failed check, and access
 * to the certificate that may still have to be sent.
 */
import { Component, computed, DestroyRef, inject, input, type OnInit, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { FieldTree } from '@angular/forms/signals';
import { map, type Observable } from 'rxjs';
import type { RequestError } from '#core/requests/request-error';
import { type ENotasCity, ENotasService, type PrefeituraCaracteristicas } from '#invoices/enotas.service';
import { SupportChat } from '#platform/support-chat/support-chat';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import type { ENotas } from '../../integration';
import { IntegrationDraft } from '../integration-draft';
import { SECTION_PARTS } from '../section-parts';
import { ENotasCertificateComponent } from './enotas-certificate.component';
import { ENotasFormFieldsComponent } from './enotas-form-fields.component';

type CityOption = AutocompleteOption & ENotasCity;

/** Sets up service invoices: first the city, then the fields that its city hall needs. */
@Component({
  selector: 'integration-enotas',
  imports: [
    ENotasCertificateComponent,
    ENotasFormFieldsComponent,
    InputAutocompleteComponent,
    ItemEmptyMessageComponent,
    ReadingNoteComponent,
    SECTION_PARTS,
  ],
  templateUrl: './enotas.component.html',
  styleUrl: '../section.css',
  styles: `
    .centered {
      justify-items: center;
    }
    item-empty-message {
      padding-block: 24px 8px;
    }
  `,
  host: { class: 'integration-container' },
})
export class ENotasComponent implements OnInit {
  readonly eNotas = input.required<FieldTree<ENotas>>();

  readonly #service = inject(ENotasService);
  readonly #draft = inject(IntegrationDraft);
  readonly #chat = inject(SupportChat);
  readonly #life = inject(DestroyRef);
  /**
   * Undefined as long as the certificate card isn't rendered.
   */
  private readonly certificate = viewChild(ENotasCertificateComponent);
  protected readonly hasChat = toSignal(this.#chat.ready);
  /**
   * The draft owns this signal, so what is set here is visible to everyone who uses the same
   * draft.
   */
  protected readonly prefeituraCaracteristicas = this.#draft.cityHall;
  protected readonly cityNotImplemented = signal(false);
  /** The provider didn't answer, so it is unknown whether the city is supported. */
  protected readonly unreachable = signal(false);
  protected readonly address = computed(() => this.eNotas().endereco().value());

  /**
   * An arrow function keeps `this` when it is passed on as a value. Each option keeps all of the
   * city's data, which `cidadeSelecionada` needs later.
   */
  protected readonly obterCidades = (text: string): Observable<CityOption[]> =>
    this.#service
      .obterCidades(text)
      .pipe(map((cities) => cities.map((city) => ({ ...city, value: city.db_id, display_value: city.fullname }))));

  ngOnInit(): void {
    // Has to wait for `ngOnInit`, as a required input can't be read in the constructor. The number
    // 0 stands for no city and asks nothing.
    if (this.address().codigoIbgeCidade) this.obterPrefeituraCaracteristicas();
  }

  /** Whether the city is supported, if one is chosen. The form checks its fields itself. */
  isValid(): boolean {
    // Number 0 is valid, as no city is chosen. With 3550308 the result is false until the traits
    // have arrived, so it is false during the request too.
    return !this.address().codigoIbgeCidade || !!this.prefeituraCaracteristicas();
  }

  /** The translation key of the reason why `isValid` is false. */
  missing(): string {
    return this.cityNotImplemented() ? 'enotas_city_not_implemented' : 'enotas_choose_city_first';
  }

  existeCertificadoParaEnviar(): File | undefined {
    // Undefined both without a card and without a newly chosen file. A certificate that is already
    // stored doesn't count.
    return this.certificate()?.certificado();
  }

  /** Resolves with false if the certificate was refused. Its card shows the reason. */
  sendCertificate(): Promise<boolean> {
    // Call this only after `existeCertificadoParaEnviar` has returned a file, which proves that
    // the card exists. Without the card this throws.
    return this.certificate()!.enviarCertificado();
  }

  /**
   * From '3550308' it stores the city number 3550308 and the state number 35. The cut is made on
   * the text, before the conversion to a number.
   */
  protected cidadeSelecionada({ name, administrative_area_level_1: uf, details: { codigonovo } }: CityOption): void {
    // The first digits of a city's number are those of its state.
    this.#setCity({
      cidade: name,
      uf,
      codigoIbgeCidade: Number(codigonovo),
      codigoIbgeUf: Number(codigonovo.slice(0, 2)),
    });
    // Must follow `#setCity`, because the request takes the city's number from the entry.
    this.obterPrefeituraCaracteristicas();
  }

  protected selecionarOutraCidade(): void {
    this.cityNotImplemented.set(false);
    this.prefeituraCaracteristicas.set(undefined);
    // Regime codes belong to a city hall. If the old one stayed, `#follow` would keep it for the
    // next city instead of taking that city's first regime.
    this.eNotas().regimeEspecialTributacao().value.set(null);
    this.#setCity({ cidade: null, uf: null, codigoIbgeCidade: 0, codigoIbgeUf: 0 });
  }

  protected obterPrefeituraCaracteristicas(): void {
    this.unreachable.set(false);
    this.#service
      .obterPrefeituraCaracteristicas(this.address().codigoIbgeCidade)
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({
        next: (cityHall) => this.#follow(cityHall),
        // Status 0 or 503, say, tells nothing about the city, so the provider counts as
        // unreachable. Another status, such as 404, is taken as an answer that the city isn't
        // supported.
        error: ({ status }: RequestError) =>
          (status === 0 || status >= 500 ? this.unreachable : this.cityNotImplemented).set(true),
      });
  }

  protected openCrispChat(): void {
    this.#chat.toggle();
  }

  #follow(cityHall: PrefeituraCaracteristicas): void {
    this.prefeituraCaracteristicas.set(cityHall);
    // Keeps a regime that is already stored, so opening a saved entry doesn't change it. Otherwise
    // it takes the city hall's first one, or null if there is none. Whether invoices can be
    // cancelled is always taken from the city hall.
    this.#draft.adjust('eNotas', (entry) => ({
      ...entry,
      regimeEspecialTributacao:
        entry.regimeEspecialTributacao || (cityHall.regimesEspecialTributacao[0]?.codigo ?? null),
      permiteCancelamento: cityHall.suportaCancelamento,
    }));
  }

  /**
   * Merges into the current address, so fields that aren't named, and thus not part of the city,
   * keep their values.
   */
  #setCity(city: Partial<ENotas['endereco']>): void {
    this.eNotas()
      .endereco()
      .value.set({ ...this.address(), ...city });
  }
}
