/*
 * Lists the main settings of a report or site page as labelled lines, and shows a page's content
 * below them. The inputs are expected one at a time: `lines` turns the one that is set into pairs
 * of label and text, which the template prints in order. Nothing here changes the record.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import type { Report } from '#reports/report';
import type { SiteContent } from '#site/contents/site-content';
import { MarkupViewerComponent } from '#widgets/editor/markup-viewer.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';

/**
 * The label is a translation key, while the value is ready to show. The template tracks lines by
 * label, so a label should occur once in a list.
 */
type Line = [label: string, value: string];

/** Shows a revision of a report or site page, whose own screens would run or save it. */
@Component({
  selector: 'revision-summary',
  imports: [MarkupViewerComponent, PageHeaderComponent, TranslatePipe],
  template: `
    <page-header [title]="report()?.title ?? content()?.title ?? ''" />
    <article>
      <dl>
        @for (line of lines(); track line[0]) {
          <dt>{{ line[0] | translate }}</dt>
          <dd>{{ line[1] }}</dd>
        }
      </dl>
      @if (content()?.content; as markup) {
        <markup-viewer class="card" [html]="markup" />
      }
    </article>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
    }
    article {
      padding: 0 16px 16px;
      overflow: auto;
    }
    dt {
      color: var(--ink-quiet);
      font-size: 12px;
    }
    dd {
      margin: 0 0 12px;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    markup-viewer {
      border: 16px solid transparent;
      outline: 1px solid var(--line);
    }
  `,
})
export class RevisionSummaryComponent {
  readonly report = input<Report>();
  readonly content = input<SiteContent>();

  readonly #texts = inject(TranslateUtils);
  protected readonly lines = computed(() => {
    const [report, content] = [this.report(), this.content()];
    // If both inputs were set, the report would win. With neither, the list is empty.
    const lines = report ? this.#ofReport(report) : content ? this.#ofContent(content) : [];
    // Settings without a value are left out together with their label.
    return lines.filter(([, value]) => value);
  });

  #ofReport({ source, fields, filters, group_by, order_by, recipients }: Report): Line[] {
    const text = (words = ''): string => this.#texts.translateKnown(words);
    // One line per condition. A filter's label replaces its raw value, and a value of 0 still
    // appears, because it becomes the text "0" before empty parts are removed.
    const conditions = filters.map(({ field, condition, value, label }) =>
      [text(field), text(condition), label ?? text(String(value ?? ''))].filter(Boolean).join(' · '),
    );
    // Conditions are separated by line breaks, which stay visible because the `dd` style has
    // `white-space: pre-line`.
    return [
      ['type', text(`report_source_${source}`)],
      ['revision_report_fields', fields.map(({ name }) => text(name)).join(', ')],
      ['filters', conditions.join('\n')],
      ['revision_report_group', text(group_by)],
      ['revision_report_order', text(order_by)],
      ['revision_report_recipients', recipients.join(', ')],
    ];
  }

  #ofContent({ url, description, publish }: SiteContent): Line[] {
    // The slash keeps the address line even for an empty `url`: "about" gives "/about", and an
    // empty one gives "/".
    return [
      ['address', `/${url}`],
      ['status', this.#texts.getTranslation(publish ? 'revision_page_published' : 'draft')],
      ['description', description],
    ];
  }
}
