import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';

/** A file of a financial entry. */
export interface EntryAttachment {
  /** Absent until the file has been stored. */
  attachment_id?: string;
  name: string;
  /** The file's media type. */
  file_type: string;
  /** With its unit: "2 MB". */
  size: string;
  url?: string;
  /** The picked file, on its way to the server. */
  content?: File;
  status?: 'in_transfer' | 'uploaded' | 'error';
}

/** The files of the agency's transactions and of landlords' entries, which the server keeps in one place. */
@Injectable({ providedIn: 'root' })
export class EntryAttachmentsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Files that are picked before their entry exists are stored without its key. */
  upload(
    { content, name }: EntryAttachment,
    owner: 'transaction_id' | 'landlord_transaction_id',
    id?: string,
  ): Observable<EntryAttachment> {
    const form = new FormData();
    form.append('file', content!, content!.name || name);
    return this.#requests.new_postForm(this.#address() + (id ? `?${queryPair(owner, id)}` : ''), form);
  }

  delete(attachmentId: string): Observable<true> {
    return this.#requests
      .new_delete(this.#address(), queryPair('attachment_id', attachmentId), true)
      .pipe(map(() => true as const));
  }

  #address(): string {
    return `${this.#api.apiUrl()}/financial/transaction/attachments`;
  }
}
