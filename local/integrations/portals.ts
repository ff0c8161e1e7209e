/*
 * Stands in for the advert portals. One function decides how a portal reacts to a saved advert, by
 * its name, fields and integration type, and the other derives a log from the places in its plans.
 * Neither stores anything.
 */
import { addDays, type Day } from '#core/dates/day';
import { isEmail } from '#core/validation/validation-rules';
import { type Advert, type AdvertAnswer, BY_CLIENT_CODE, CLIENT_CODE } from '#integrations/advert';
import { agencyDay } from '#local/settings/agency-day';
import { refuse } from '#local/refusal';
import type { StoredAdvert } from './advert-records.ts';

const fieldOf = ({ settings }: Pick<Advert, 'settings'>, name: string): string =>
  String(settings.fields.find((field) => field.name === name)?.value ?? '').trim();

/** Simulates a portal's answer to an advert, marked as such. Client codes with letters are refused as unknown. */
export function portalAnswer(advert: Advert, key: string, integrationType: string): AdvertAnswer & { simulated: true } {
  // The code is checked only while the lead integration is being enabled. It needs at least four
  // digits: '48213' passes, 'abc' and '123' don't.
  if (
    advert.lead_integration_action === 'enabled' &&
    BY_CLIENT_CODE.includes(advert.name) &&
    !/^\d{4,}$/.test(fieldOf(advert, CLIENT_CODE))
  )
    refuse(409, 'Client code not accepted');
  const answer = { simulated: true } as const;
  // This portal identifies agencies by e-mail. An invalid address, or one starting with 'teste',
  // gives an error inside a normal answer rather than a refusal. Key '12' gives the id '70012'.
  if (advert.name === 'Olho Mágico') {
    const email = fieldOf(advert, 'Email');
    const known = isEmail(email) && !email.startsWith('teste');
    return {
      ...answer,
      ...(known
        ? { real_estate_id: String(70_000 + Number(key)) }
        : { advert_error: 'O e-mail não está cadastrado no portal' }),
    };
  }
  if (integrationType !== 'xml') return answer;
  return {
    ...answer,
    xml_url: `https://portais.exemplo/${key}/imoveis.xml`,
    lead_callback_url: `https://portais.exemplo/${key}/leads`,
  };
}

const EVENTS = ['Publicado', 'Destaque renovado', 'Contato recebido', 'Fotos atualizadas', 'Preço atualizado'];

export interface LogRow {
  at: string;
  property: number;
  plan: string;
  event: string;
  charge: number;
}

/**
 * Simulates the portal's log of the placed properties for the last weeks, the latest first. Every call on the same day
 * returns the same log.
 */
export function portalLog({ advert_plans }: Pick<StoredAdvert, 'advert_plans'>, today = agencyDay()): LogRow[] {
  const placed = advert_plans.flatMap((plan) => plan.places.map((property) => ({ property, plan: plan.name })));
  const day = (ago: number): Day => addDays(today, -ago);
  // Events lie two days apart and each further place starts a day earlier. The first place was
  // published 8 days ago and had its price updated today; for the second it is 9 days and
  // yesterday.
  return placed
    .flatMap((place, i) =>
      EVENTS.map((event, k) => ({
        ...place,
        event,
        at: day(i + 2 * (EVENTS.length - 1 - k)),
        charge: event === 'Contato recebido' ? 12.9 : 0,
      })),
    )
    .sort((a, b) => b.at.localeCompare(a.at));
}
