import { inject, Injectable } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { download } from '#core/files/image-file-utils';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DraftStart } from '../compose/mail-draft';
import type { Email, EmailDetails } from '../email';
import { MailAccountService } from '../mail-account.service';
import type { MailConfig } from '../mail-config';
import { addressees, type AnswerType, getForwardText, getReplyText, prepareSubject } from './mail-answers';

const FORWARD_DATE = "EE'., ' d ' de ' MMMM ' de ' y ' às 'HH:mm";

/** Prepares the recipients, subject and quoted text of an answer. */
@Injectable()
export class AnswerStarts {
  readonly #accounts = inject(MailAccountService);
  readonly #users = inject(CurrentUserService);
  readonly #notices = inject(NoticeService);
  readonly #dialogs = inject(Dialogs);
  readonly #texts = inject(TranslateService);
  readonly #dates = inject(LocalizedDatePipe);

  async start(
    email: Email,
    type: AnswerType,
    known: { contact?: EmailDetails['contact']; config?: MailConfig },
  ): Promise<DraftStart> {
    const forwards = type === 'forward';
    const contact = forwards ? null : known.contact;
    const config = known.config ?? (await firstValueFrom(this.#accounts.getMailConfig()).catch(() => undefined));
    const signature = config?.display_signature && config.signature ? `<br><br>--<br>${config.signature}` : '';
    const date = this.#dates.transform(email.received_at, forwards ? FORWARD_DATE : 'dd/MM/yyyy, H:mm');
    const name = email.received_from_name[0] || email.received_from[0];
    const quoted = forwards
      ? getForwardText(email, date)
      : getReplyText(email, this.#texts.instant('mail_reply_intro', { date, name }) as string);
    return {
      ...addressees(email, type, config?.email || this.#users.user()?.profile.email || ''),
      ...(contact && { contactId: contact.db_id, contactType: contact.type }),
      header: { reply_to: email.message_id, references: email.references || '' },
      subject: prepareSubject(email.subject, type),
      body: signature + quoted,
      deal: email.deal,
      private: email.private,
      attachments:
        forwards && email.attachment.length ? await this.#dialogs.during(this.#prepareFilesToForward(email)) : [],
    };
  }

  /** Downloads the attached files. Shows the names of those that failed and returns the others. */
  async #prepareFilesToForward({ attachment }: Email): Promise<File[]> {
    const files = await Promise.all(
      attachment.map(({ name, url }) =>
        download(url).then(
          (blob) => new File([blob], name, { type: blob.type }),
          () => undefined,
        ),
      ),
    );
    const names = attachment
      .filter((_, at) => !files[at])
      .map(({ name }) => name)
      .join(', ');
    if (names) this.#notices.error(this.#texts.instant('mail_files_left_out', { names }) as string, { duration: 8000 });
    return files.filter((file) => !!file);
  }
}
