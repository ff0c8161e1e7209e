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

/** All refusals that the client has an answer to, by name, in the words that it looks for. */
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
 * Why a request is refused: a name in REFUSALS, a translation key that the client shows as it comes, or a text for
 * developers that no screen looks for. The last has a space or a mark, so a mistyped name or key doesn't compile.
 */
export type Reason = keyof typeof REFUSALS | keyof typeof texts | `${string}${' ' | '-' | ':' | '!'}${string}`;

/** A request that the service turns down. Its message is what travels. */
export class Refusal extends Error {
  readonly status: number;
  /** Sent in place of the words, where the client can do more with it. */
  readonly details?: object;
  /** Stored although the request is refused, which undoes all that its handler has written. */
  readonly leaves?: () => void;
  /** Sent beside the words. */
  readonly more?: object;

  constructor(status: number, reason: Reason, details?: object, leaves?: () => void, more?: object) {
    super((REFUSALS as Partial<Record<string, string>>)[reason] ?? reason);
    this.details = details;
    this.more = more;
    this.status = status;
    this.leaves = leaves;
  }
}

export function refuse(status: number, reason: Reason, leaves?: () => void): never {
  throw new Refusal(status, reason, undefined, leaves);
}
