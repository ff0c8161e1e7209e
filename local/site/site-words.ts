/*
 * Holds the Portuguese starting texts of a site and the templates for its pop-ups. The site's
 * texts are put into the agency's language here by `usualTexts`, while the templates are exported
 * as they are and translated by the route that lists them.
 */
import type { SiteTextField, SiteTexts } from '#site/home/site-configuration';
import type { Say } from '#local/settings/starting-words';
import type { SitePopup } from '#site/popups/site-popup';

/**
 * The title is a key made from the field's own: "home_title" gives "site_text_home_title". Changed
 * texts are matched by `field_id`, so it must be unique within its group.
 */
const field = (field_id: string, value: string, type: SiteTextField['type'] = ''): SiteTextField => ({
  field_id,
  title: `site_text_${field_id}`,
  type,
  value,
});

/** The texts of a new site, until the agency changes them. */
const texts: SiteTexts = {
  main_title: [
    field('home_title', 'Encontre o seu próximo endereço'),
    field('home_subtitle', 'Casas, apartamentos e salas para comprar e alugar'),
  ],
  site_texts_about: [field('about_title', 'Quem somos'), field('about_text', '', 'textarea')],
  site_texts_contact: [
    field('contact_title', 'Fale com a gente'),
    field('contact_text', 'Conte o que você procura. Respondemos no mesmo dia útil.', 'textarea'),
  ],
  site_texts_footer: [field('footer_text', '', 'textarea')],
};

/**
 * The fields are copied because all agencies share `texts`: writing a translation into it would
 * change the texts of the next one. A stored site has its own copy, so changes to `texts` don't
 * reach it.
 */
export function usualTexts(say: Say): SiteTexts {
  const said = Object.entries<SiteTextField[]>(texts).map(([place, fields]) => [
    place,
    fields.map((one) => ({ ...one, value: say(one.value) })),
  ]);
  return Object.fromEntries(said) as SiteTexts;
}

/**
 * The key, such as "notice", only names the template. `checked` empties it when a pop-up is made
 * from the template, and the record's key takes its place.
 */
const template = (db_key: string, title: string, content: string): SitePopup => ({
  db_key,
  title,
  start_date: '',
  end_date: '',
  content,
  active: false,
});

/** Templates for new pop-ups. */
export const popupTemplates: readonly SitePopup[] = [
  template(
    'notice',
    'Aviso',
    '<h2>Horário especial</h2><p>Nesta sexta-feira atendemos até as 13h. Na segunda voltamos ao horário normal.</p>',
  ),
  template(
    'launch',
    'Lançamento',
    '<h2>Chegou um novo empreendimento</h2><p>Conheça as plantas e reserve a sua visita antes da abertura das vendas.</p>',
  ),
  template(
    'visit',
    'Plantão',
    '<h2>Plantão de vendas</h2><p>Venha conhecer o decorado neste fim de semana, das 10h às 17h. Não precisa marcar.</p>',
  ),
  template(
    'owner',
    'Anuncie o seu imóvel',
    '<h2>Quer vender ou alugar?</h2><p>Avaliamos o seu imóvel sem custo e cuidamos das fotos e do anúncio.</p>',
  ),
];
