/*
 * Shows a title, the host's search bar and a paged list, and emits the row that the user opens. It
 * keeps no state: the host owns the `PagedList`, runs the searches that fill it, and decides what
 * happens with the picked row. Each row is drawn with the host's template, which gets the row as
 * its implicit context.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, contentChild, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import type { PagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { AgreementKind } from './agreement-kind';

/** Lets the user pick a lease or contract to link. The host passes the search bar and the `*listRow` template. */
@Component({
  selector: 'agreement-picker',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    NgTemplateOutlet,
    PageHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="kind().pickerTitle | translate" />
    <div listSearch><ng-content /></div>
    <long-list
      [failedText]="kind().failed"
      [label]="kind().many | translate"
      [rows]="rows()"
      (opened)="picked.emit($event)"
    >
      <ng-container
        *listRow="let one of rows()"
        [ngTemplateOutlet]="row().template"
        [ngTemplateOutletContext]="{ $implicit: one }"
      />
      <item-empty-message whenEmpty icon="search_off" [message]="kind().nothingFound" />
    </long-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
    }
    [listSearch] {
      margin: 12px 16px;
    }
  `,
})
export class AgreementPickerComponent<Row> {
  /**
   * Only the title, the list's label and the texts for failed and empty results come from here.
   */
  readonly kind = input.required<AgreementKind>();
  readonly rows = input.required<PagedList<Row>>();
  readonly picked = output<Row>();

  /**
   * The host's template, not the `*listRow` in this component's own template, which a content
   * query doesn't see. Without one from the host, reading this throws an error.
   */
  protected readonly row = contentChild.required(ListRowDirective);
}
