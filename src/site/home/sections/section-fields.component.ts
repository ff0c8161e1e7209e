/*
 * Draws the inputs for one section and writes each edit straight back into the two-way model,
 * without a save step of its own. The kind of section decides what appears: a choice of
 * highlights, a code editor, and the texts that sectionTexts lists for it, while the background
 * switch is there for every kind. An input emits, the section is replaced by a changed copy, and
 * the fields and their faults are computed anew from that copy.
 */
import { Component, computed, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { type HighlightType, highlightTotals, type HomeSection, withHighlightType } from '../site-configuration';
import { HighlightsLinkComponent } from '../cards/highlights-link.component';
import { DrawnSelectComponent } from '../drawings/drawn-select.component';
import { sectionFaults, sectionTexts } from './section-rules';

/** The settings of a section. They depend on its kind. */
@Component({
  selector: 'section-fields',
  imports: [
    DrawnSelectComponent,
    HighlightsLinkComponent,
    InputFieldComponent,
    RichEditorComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    @let shown = section();
    @if (shown.type === 'highlights') {
      <drawn-select
        label="highlight_type"
        [options]="highlightTypes"
        [value]="shown.highlight_type"
        [text]="shown.highlight_type ?? 'none' | translate"
        (chosen)="changeType($event)"
      />
      <highlights-link />
    }
    @for (field of fields(); track field.name) {
      <input-field
        [class.half]="field.name !== 'name' && field.name !== 'text'"
        [label]="'site_section_' + field.name | translate"
        [required]="field.name === 'name'"
        [errors]="field.errors"
        [touched]="showsFaults()"
        [value]="shown[field.name] ?? ''"
        (valueChange)="change(field.name, $event ?? '')"
      />
    }
    @if (shown.type === 'custom') {
      <rich-editor
        mode="code"
        [label]="'custom_code_body' | translate"
        [toolbar]="null"
        [value]="shown.custom_html ?? ''"
        (valueChange)="change('custom_html', $event ?? '')"
      />
    }
    <switch-field
      [label]="'background' | translate"
      [description]="'site_section_background_hint' | translate"
      [checked]="!!shown.background"
      (checkedChange)="change('background', $event)"
    />
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: repeat(2, minmax(0, 1fr));
      align-items: start;
      gap: 12px;
    }
    :host > * {
      grid-column: 1 / -1;
    }
    @media (min-width: 720px) {
      :host > .half {
        grid-column: auto;
      }
    }
  `,
})
export class SectionFieldsComponent {
  readonly section = model.required<HomeSection>();
  /**
   * Only sets the touched state of the inputs; the errors are computed in either case. The card
   * turns it on after the first save that was stopped.
   */
  readonly showsFaults = input(false);

  /**
   * The choices come from the keys of highlightTotals, so a kind added there appears here too, in
   * the same order. Object.keys returns plain strings, hence the cast.
   */
  protected readonly highlightTypes = (Object.keys(highlightTotals) as HighlightType[]).map((value) => ({
    value,
    name: value,
  }));
  protected readonly fields = computed(() => {
    const faults = sectionFaults(this.section());
    // The order of the names in sectionTexts is the order on screen. In a highlights section with
    // the link "abc" and no label, both button fields get an error: the label is required, and the
    // link is neither a web address nor a path that starts with a slash.
    return sectionTexts[this.section().type].map((name) => ({
      name,
      errors: faults[name] ? [{ kind: 'section', message: faults[name] }] : [],
    }));
  });

  protected changeType(type: HighlightType): void {
    // The number of places has to change together with the type: going from mosaic to square turns
    // the total from 16 into 6. Whatever else the old highlight object held is dropped.
    this.section.update((section) => withHighlightType(section, type));
  }

  protected change(field: string, value: unknown): void {
    // Serves the texts, the code and the background alike. The compiler doesn't check that the
    // value suits the field, so callers must pair them correctly; the template already turns a
    // null text into an empty one.
    this.section.update((section) => ({ ...section, [field]: value }));
  }
}
