import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { queryPair } from '#core/requests/query-text';
import { RequestService } from '#core/requests/request.service';

/** A file attached to an entry. */
export interface EntryAttachment {
  /** Missing until the file was stored. */
  attachment_id?: string;
  name: string;
  /** The media type. */
  file_type: string;
  /** For example "2 MB". */
  size: string;
  url?: string;
  /** The file's content while it is being uploaded. */
  content?: File;
  status?: 'in_transfer' | 'uploaded' | 'error';
}

/** Stores files of transactions and of entries in landlord accounts. */
@Injectable({ providedIn: 'root' })
export class EntryAttachmentsService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  /** Without `id` the file is stored for an entry that doesn't exist yet. */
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
