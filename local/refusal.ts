import { calendarRefusals } from '#calendar/server-refusals';
import { contactRefusals } from '#contacts/server-refusals';
import { contractRefusals } from '#contracts/server-refusals';
import { accountRefusals } from '#core/user/server-refusals';
import { dealRefusals, pipelineRefusals } from '#deals/server-refusals';
import { documentRefusals } from '#documents/server-refusals';
import { landlordRefusals } from '#financial/landlords/server-refusals';
import { integrationRefusals } from '#integrations/server-refusals';
import { analysisRefusals, providerRefusals } from '#leases/analysis/server-refusals';
import { partnerRefusals } from '#leases/guarantee/server-refusals';
import { mailAccountRefusals, mailRefusals, templateRefusals } from '#mail/server-refusals';
import { propertyRefusals } from '#properties/server-refusals';
import { reportRefusals } from '#reports/server-refusals';
import { fieldRefusals } from '#settings/server-refusals';
import { siteRefusals } from '#site/server-refusals';
import { restoringRefusals } from '#timeline/server-refusals';
import { userRefusals } from '#users/server-refusals';
import type texts from '../.generated/i18n/en.json';

/** The messages that the client recognizes, by name. */
export const REFUSALS = {
  ...calendarRefusals,
  ...contactRefusals,
  ...contractRefusals,
  ...accountRefusals,
  ...dealRefusals,
  ...pipelineRefusals,
  ...documentRefusals,
  ...landlordRefusals,
  ...integrationRefusals,
  ...analysisRefusals,
  ...providerRefusals,
  ...partnerRefusals,
  ...mailAccountRefusals,
  ...mailRefusals,
  ...templateRefusals,
  ...propertyRefusals,
  ...reportRefusals,
  ...fieldRefusals,
  ...siteRefusals,
  ...restoringRefusals,
  ...userRefusals,
};

/**
 * Why a request is refused: a name in REFUSALS, a translation key that the client shows, or a text for developers.
 * The type requires a space or punctuation in such texts, so that a mistyped name or key doesn't compile.
 */
export type Reason = keyof typeof REFUSALS | keyof typeof texts | `${string}${' ' | '-' | ':' | '!'}${string}`;

/** Thrown to refuse a request. The client gets the message. */
export class Refusal extends Error {
  readonly status: number;
  /** Sent as the message instead of the text. */
  readonly details?: object;
  /** Runs after the refusal has undone everything that the handler has written, so its own writes stay. */
  readonly afterRollback?: () => void;
  /** Further fields of the reply, beside the message. */
  readonly more?: object;

  constructor(status: number, reason: Reason, details?: object, afterRollback?: () => void, more?: object) {
    super((REFUSALS as Partial<Record<string, string>>)[reason] ?? reason);
    this.details = details;
    this.more = more;
    this.status = status;
    this.afterRollback = afterRollback;
  }
}

export function refuse(status: number, reason: Reason, afterRollback?: () => void): never {
  throw new Refusal(status, reason, undefined, afterRollback);
}
