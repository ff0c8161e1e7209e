import { contactRecords } from '#local/contacts/contact-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import type { Services } from '#local/services';
import type { KavoriNews } from '#reports/dashboard-answers';

/** Leap years, so that 29 February also has a birthday. */
const BORN = [1976, 1988, 1992];

const news: KavoriNews = {
  banner_image_url: '',
  banner_title: '',
  banner_color: '#fcf2dd',
  title: 'Quem responde primeiro, fecha mais',
  description: 'Três hábitos de quem atende um lead <b>em menos de dez minutos</b>. Leia no blog do Kavori.',
};

/** Adds one piece of product news, and contacts whose birthday is the day of the first start. */
export function writeDemoDashboard(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  if (story !== 'homes') return;
  services.documents.set('_config', 'news', news);
  const records = contactRecords(services);
  const people = records.all(database, { active: true, type: 'person' }).filter(({ values }) => values['birthday']);
  for (const [i, { db_id, values }] of people.slice(-BORN.length).entries())
    records.update(database, db_id, { values: { ...values, birthday: `${BORN[i]}-${book.day(0).slice(5)}` } });
}
