/*
 * Lets the user pick one section of a stored set of parameters and renders the matching settings
 * screen with it. The select field writes the chosen key to a signal and the template switches on
 * that signal, so just one section exists at a time. Most sections receive the whole record, but
 * the agency form gets only its own part, and the scripts are first mapped to other input names.
 * Two sections are rendered by name through a registered block, and four are deferred until they
 * are chosen.
 */
import { Component, computed, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { RegisteredBlockComponent } from '#widgets/display/registered-block.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { RealEstateFormComponent } from '../agency/real-estate-form.component';
import { DigitalRealEstateParametersComponent } from '../digital/digital-real-estate-parameters.component';
import { LeaseParametersComponent } from '../parameters/lease-parameters.component';
import { SalesParametersComponent } from '../parameters/sales-parameters.component';
import { WatermarkPage } from '../parameters/watermark.page';

/** Shows a stored revision of the agency's parameters in the screens that edit them, but read-only. */
@Component({
  selector: 'parameters-revision',
  imports: [
    DigitalRealEstateParametersComponent,
    LeaseParametersComponent,
    PageHeaderComponent,
    RealEstateFormComponent,
    RegisteredBlockComponent,
    SalesParametersComponent,
    SelectFieldComponent,
    TranslatePipe,
    WatermarkPage,
  ],
  template: `
    @let record = parametersRevision();
    <page-header back [title]="'parameters_revision' | translate" />
    <div class="chooser">
      <select-field [label]="'parameters_section' | translate" [items]="items" [(value)]="selectedRevision" />
    </div>
    <div class="section">
      @switch (selectedRevision()) {
        @case ('watermark') {
          <page-watermark [parametersRevision]="record" [readOnly]="true" />
        }
        @case ('real_estate_edit') {
          @defer (on immediate) {
            <real-estate-form [realEstateRevision]="record.real_estate_data ?? {}" [readOnly]="true" />
          }
        }
        @case ('site_settings') {
          <registered-block name="site-settings" [inputs]="{ parametersBackup: record, readOnly: true }" />
        }
        @case ('custom_code') {
          <registered-block name="site-scripts-modal" [inputs]="scripts()" />
        }
        @case ('lease_standards_and_invoice') {
          @defer (on immediate) {
            <lease-parameters [parametersRevision]="record" [readOnly]="true" />
          }
        }
        @case ('digital_real_estate') {
          @defer (on immediate) {
            <digital-real-estate-settings [parametersRevision]="record" [readOnly]="true" />
          }
        }
        @case ('sales_standards') {
          @defer (on immediate) {
            <sales-parameters [parametersRevision]="record" [readOnly]="true" />
          }
        }
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      background: var(--ground);
    }
    .chooser {
      padding: 12px 16px;
      border-block-end: 1px solid var(--line);
      background: var(--card);
    }
    .section {
      flex: 1;
      min-block-size: 0;
      overflow: auto;
    }
    .section > * {
      block-size: 100%;
    }
  `,
})
export class ParametersRevisionComponent {
  /**
   * Reading a required input before it is bound throws, so the record is read only in the template
   * and in a computed, which both run later.
   */
  readonly parametersRevision = input.required<AgencyParameters>();

  /**
   * Starts with the first of `items`, so that a section shows at once. With null, no case matches
   * and the area below the chooser stays empty.
   */
  protected readonly selectedRevision = signal<string | null>('watermark');
  /**
   * Each key needs a case of the same name in the template. The switch has no default, so a key
   * without one would show nothing.
   */
  protected readonly items = [
    'watermark',
    'real_estate_edit',
    'site_settings',
    'custom_code',
    'lease_standards_and_invoice',
    'digital_real_estate',
    'sales_standards',
  ];
  /**
   * Renames the scripts to the inputs of their block. If `site_params` or `site_script` is
   * missing, both scripts become empty strings. With only `script_head` set to 'a', the block gets
   * 'a' for the head, '' for the body and `readOnly` as true.
   */
  protected readonly scripts = computed(() => {
    const { script_head = '', script_body = '' } = this.parametersRevision().site_params?.site_script ?? {};
    return { script_head_revision: script_head, script_body_revision: script_body, readOnly: true };
  });
}
