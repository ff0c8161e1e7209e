import { escapeHtml } from '#core/markup/escape-html';
import { integrationOf } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { within } from './demo/demo-words.ts';
import type { AnyProperty } from './property-changes.ts';

const LIMITS: Record<string, number> = { site_title: 60, site_meta_description: 130 };

const words = (count: unknown, one: string, many: string): string =>
  Number(count) > 0 ? `${Number(count)} ${Number(count) === 1 ? one : many}` : '';

/** Simulates the AI writing service with texts made from the property's fields. */
export function registerPropertyTexts(services: Services): void {
  services.api.post<{ property?: AnyProperty; field?: string }>(
    '/properties/generate/description',
    { area: 'property' },
    ({ database, body }) => {
      if (!integrationOf(services, database, 'openai')?.active) refuse(400, 'aiIsOff');
      const field = (body.field ?? '').replace(/^template_/, '');
      return { message: writeText(body.property ?? refuse(400, 'Invalid request'), field), simulated: true };
    },
  );
}

function writeText(property: AnyProperty, field: string): string {
  const {
    property_type: type = 'Imóvel',
    neighborhood = '',
    city = '',
    bedroom,
    suite,
    garage,
    useful_area,
    area,
  } = property;
  const size = useful_area || area;
  const rooms = [
    words(bedroom, 'quarto', 'quartos'),
    words(suite, 'suíte', 'suítes'),
    words(garage, 'vaga', 'vagas'),
  ].filter(Boolean);
  const title = [type || 'Imóvel', rooms[0] && `com ${rooms[0]}`, neighborhood && within(neighborhood)]
    .filter(Boolean)
    .join(' ');
  const limit = LIMITS[field];
  const facts = [size && `${size} m²`, ...rooms].filter(Boolean).join(', ');
  if (limit)
    return (field === 'site_title' ? title : `${title}${facts && `: ${facts}`}. Agende sua visita.`).slice(0, limit);
  const nearby = (property.nearby ?? []).filter((place) => place.trim()).slice(0, 3);
  return [
    `${title}${city && `, ${city}`}.`,
    facts && `São ${facts} em ambientes claros e bem distribuídos.`,
    nearby.length && `Perto de ${nearby.join(', ')}.`,
    'Fale com um de nossos corretores e venha conhecer.',
  ]
    .filter(Boolean)
    .map((sentence) => `<p>${escapeHtml(String(sentence))}</p>`)
    .join('');
}
