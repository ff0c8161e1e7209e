/*
 * Edits the publishing options of a network's properties in the shared IntegrationDraft, under the
 * entry that kind selects. When the component starts, it reads the agency's parameters to learn
 * whether property codes are generated. The answer decides whether the prefix field is shown, and
 * the draft's prefix is adjusted to match.
 */
import { Component, DestroyRef, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ParametersService } from '#core/agency/parameters.service';
import { IntegrationDraft } from '../integration-draft';
import { SECTION_PARTS } from '../section-parts';
import { codePrefix, generatesCodes } from './network-rules';

/**
 * The keys are also the allowed values of kind and select the entry in draft.fields, so all three
 * must agree.
 */
const PREFIXES = { orulo: 'ORL', dwv: 'DWV' };

/** Settings for the properties of a network of new buildings. */
@Component({
  selector: 'network-options',
  imports: [SECTION_PARTS],
  template: `
    @let entry = draft.fields[kind()];
    <form-section heading="network_properties_options">
      <switch-field [label]="'orulo_site_publish' | translate" [formField]="entry.site_publish" />
      <switch-field
        [label]="'orulo_video_insert' | translate"
        [description]="'launch_video_insert_content' | translate"
        [formField]="entry.video_insert"
      />
      @if (!autoGenerate()) {
        <input-field
          validation="property-code"
          [label]="'network_code_prefix' | translate"
          [defaultValue]="prefixes[kind()]"
          [formField]="entry.description_key"
        />
        <p class="description">{{ 'dwv_initials_description' | translate }} {{ entry.description_key().value() }}-30</p>
      }
    </form-section>
  `,
  styleUrl: '../section.css',
})
export class NetworkOptionsComponent implements OnInit {
  readonly kind = input.required<keyof typeof PREFIXES>();

  readonly #parameters = inject(ParametersService);
  readonly #life = inject(DestroyRef);
  protected readonly draft = inject(IntegrationDraft);
  protected readonly prefixes = PREFIXES;
  /**
   * Starts as true so that the prefix field stays hidden until the parameters prove that users
   * type codes themselves.
   */
  protected readonly autoGenerate = signal(true);

  /**
   * Required inputs such as kind can't be read in the constructor yet, but are set by now.
   */
  ngOnInit(): void {
    this.#parameters
      .getParameters()
      .pipe(takeUntilDestroyed(this.#life))
      .subscribe({
        next: ({ codes = [] }) => {
          this.autoGenerate.set(generatesCodes(codes));
          // With typed codes, an empty orulo prefix becomes "ORL" while "ABC" stays. With
          // generated codes the prefix is cleared. Without any code parameters it is kept as it
          // is.
          this.draft.adjust(this.kind(), (entry) => ({
            ...entry,
            description_key: codePrefix(codes, entry.description_key, PREFIXES[this.kind()]),
          }));
        },
        // The draft stays untouched and the prefix field hidden. Without a handler, RxJS would
        // report the error as unhandled.
        error: () => undefined,
      });
  }
}
