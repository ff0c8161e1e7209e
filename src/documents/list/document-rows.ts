/*
 * Keeps the state behind a list of documents: filter, chosen contact, scroll position and the
 * paged rows. The loader reads the filter and contact signals at each request, so every change is
 * written to its signal first and the list restarted after it.
 */
import { computed, inject, signal } from '@angular/core';
import { map } from 'rxjs';
import type { ContactSummary } from '#contacts/contact';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import { PagedList } from '#widgets/lists/paged-list';
import type { DocumentListFilter, DocumentSummary } from '../document';
import { DocumentService } from '../document.service';
import { statusesOf } from './filter-rules';

/** The listed documents with their filter, order and scroll position. */
export class DocumentRows {
  readonly #documents = inject(DocumentService);
  readonly #filter = signal<DocumentListFilter>({ order_by: 'created_at', sort_by: 'desc' });
  readonly #contact = signal<ContactSummary | undefined>(undefined);

  readonly filterParams = this.#filter.asReadonly();
  readonly contact = this.#contact.asReadonly();
  readonly place = signal<ListPlace | undefined>(undefined);
  /** Translation keys of the chosen kind and status. */
  readonly narrowedBy = computed(() => {
    // For attach_file the one possible status is file_save, so naming it would add nothing to the
    // kind: the result is just ['attach_file']. With both choices at 'all' the result is empty.
    const { document_type = 'all', status = 'all' } = this.filterParams();
    const hasOneStatus = statusesOf(document_type).length === 1;
    return [document_type, hasOneStatus ? 'all' : status].filter((choice) => choice !== 'all');
  });
  readonly list = new PagedList<DocumentSummary>({
    load: (cursor) => {
      const contact_id = this.contact()?.db_id;
      // A missing contact or cursor spreads to nothing, so its key is absent from the request
      // instead of undefined.
      return this.#documents
        .getDocumentList({ ...this.filterParams(), ...(contact_id && { contact_id }), ...(cursor && { cursor }) })
        .pipe(map(({ documents: rows, ...page }) => ({ ...page, rows })));
    },
  });

  ask(changes: DocumentListFilter): void {
    this.#filter.update((filter) => ({ ...filter, ...changes }));
    this.list.restart(true);
  }

  narrowTo(contact: ContactSummary | undefined): void {
    // Choosing the same contact again, or clearing when none is set, must not reload the list.
    if (contact?.db_id === this.contact()?.db_id) return;
    this.#contact.set(contact);
    this.list.restart(true);
  }

  showAll(): void {
    // Cleared before ask, whose restart then covers contact and filter at once. The order of the
    // rows is kept.
    this.#contact.set(undefined);
    this.ask({ document_type: 'all', status: 'all' });
  }
}
