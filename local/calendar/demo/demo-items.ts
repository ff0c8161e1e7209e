/*
 * Describes the demo's calendar items and repeated tasks as plain data, without storing anything.
 * Story items take their contacts, homes and deals from the book by key, so those must be there
 * before `storyItems` runs. Times are either near the present moment or set by day and clock time
 * through the book. The items of `earlier` are built with the same `visit` helper and come last in
 * the list, so the items before them have first choice of free hours.
 */
import type { CalendarItemKind } from '#calendar/calendar-enums';
import type { Recurring } from '#calendar/recurrence';
import type { StoredDeal } from '#local/deals/deal-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { deals, homes, people } from '#local/demo/story';

export interface DemoItem {
  /** Set only for items of the story, which other demo data refers to by this key. */
  key?: string;
  kind: CalendarItemKind;
  title: string;
  description?: string;
  user: string;
  /**
   * An ISO time. Unless the item is fixed, the diary may move it to a later hour.
   */
  at: string;
  /**
   * An item without this lasts 60 minutes.
   */
  minutes?: number;
  /** Keeps the given time, even if another item takes place then. */
  fixed?: boolean;
  contact?: number | null;
  deal?: StoredDeal;
  /**
   * The second value tells whether the contact liked the home on the visit; null or a missing
   * value means that no opinion is stored.
   */
  homes?: [id: number, liked?: boolean | null][];
  /** Past items are done unless this is false. */
  done?: boolean;
  /**
   * A canceled item does not count as done when its time passes, unless `done` says so.
   */
  canceled?: boolean;
  by?: string[];
  /**
   * Taken over only if it is earlier than the creation time that the diary works out from the
   * start.
   */
  created_at?: string;
}

const HOUR = 3_600_000;
const ana = 'ana-martins';
const bruno = 'bruno-nakamura';
const leticia = 'leticia-prado';

/**
 * A name in the story is either one text or a list of parts, which are joined with spaces. The key
 * must exist among the people, otherwise reading the name fails.
 */
const nameOf = (key: string): string => {
  const { name } = people.find((person) => person.key === key)!;
  return typeof name === 'string' ? name : name.join(' ');
};

/** The time so many hours from now, rounded to half hours like the demo's notifications. */
const near = (hours: number): string =>
  new Date(Math.round((Date.now() + hours * HOUR) / (HOUR / 2)) * (HOUR / 2)).toISOString();

/** The items of the demo story. */
export function storyItems(book: DemoBook): DemoItem[] {
  const contact = (key: string): number => book.find('contact', key).db_id;
  const home = (key: string): number => book.find('property', key).db_id;
  const deal = (key: string): StoredDeal => book.find<StoredDeal>('deal', key);
  // Builds a visit with the key `who-where` and the contact's name in its title. The values in
  // `more` come last and replace the defaults, which is how a past visit gets an opinion on its
  // home.
  const visit = (
    who: string,
    where: string,
    user: string,
    more: Partial<DemoItem> & Pick<DemoItem, 'at'>,
  ): DemoItem => {
    // The deal is linked only if the story has one for this contact and this very home; otherwise
    // the visit has no `deal` at all.
    const known = deals.find((one) => one.contact === who && one.home === where);
    return {
      key: `${who}-${where}`,
      kind: 'visit',
      title: `Visita com ${nameOf(who)}`,
      user,
      contact: contact(who),
      homes: [[home(where)]],
      ...(known && { deal: deal(known.key) }),
      by: ['email', 'whatsapp'],
      ...more,
    };
  };
  // Items placed with `near` are fixed, because they have to stay close to the present. Rounding
  // moves a time by at most 15 minutes, so 0.7 hours, or 42 minutes, ends up 27 to 57 minutes
  // ahead. Of the two that lie in the past, the call is explicitly left open, while the task
  // counts as done.
  return [
    visit('andre', 'sumare', ana, {
      // Less than an hour away, because the demo's notifications have the reminder for that moment.
      at: near(0.7),
      fixed: true,
      description: 'Levar a planta do quintal. A esposa vem também.',
    }),
    visit('beatriz', 'perdizes', bruno, { at: near(1.1), fixed: true, description: 'Segunda visita, com os pais.' }),
    {
      key: 'sabor',
      kind: 'call',
      title: `Ligar para ${nameOf('sabor')}`,
      description: 'Combinar a renovação da loja da Rua Harmonia.',
      user: ana,
      contact: contact('sabor'),
      at: near(-2.5),
      minutes: 15,
      done: false,
      fixed: true,
    },
    {
      key: 'tatiana-aspicuelta',
      kind: 'task',
      title: `Enviar a ficha do studio a ${nameOf('tatiana')}`,
      user: bruno,
      contact: contact('tatiana'),
      deal: deal('tatiana-aspicuelta'),
      homes: [[home('aspicuelta')]],
      at: near(-6),
      minutes: 30,
      fixed: true,
    },
    {
      kind: 'call',
      title: `Ligar para ${nameOf('paulo')}`,
      description: 'Pediu fotos da vista e da área comum.',
      user: bruno,
      contact: contact('paulo'),
      deal: deal('paulo-aspicuelta'),
      at: book.at(1, '10:00'),
      minutes: 15,
    },
    visit('paulo', 'aspicuelta', bruno, { at: book.at(2, '17:30') }),
    {
      kind: 'whatsapp',
      title: `Mandar as simulações a ${nameOf('beatriz')}`,
      user: bruno,
      contact: contact('beatriz'),
      deal: deal('beatriz-perdizes'),
      at: book.at(1, '15:00'),
      minutes: 15,
    },
    {
      kind: 'task',
      title: 'Conferir a matrícula da casa do Sumaré',
      user: ana,
      contact: contact('andre'),
      deal: deal('andre-sumare'),
      homes: [[home('sumare')]],
      at: book.at(2, '09:30'),
      minutes: 45,
    },
    {
      kind: 'call',
      title: `Ligar para ${nameOf('ipe')}`,
      description: 'Resposta do banco sobre o comprador do Sumaré.',
      user: ana,
      contact: contact('ipe'),
      at: book.at(3, '11:00'),
      minutes: 20,
    },
    {
      kind: 'task',
      title: 'Vistoria anual da Rua Capote Valente',
      user: leticia,
      contact: contact('caio'),
      homes: [[home('pinheiros')]],
      at: book.at(4, '14:00'),
      minutes: 90,
    },
    {
      kind: 'call',
      title: `Cobrar o aluguel de ${nameOf('luiza')}`,
      user: leticia,
      contact: contact('luiza'),
      at: book.at(0, '16:00'),
      minutes: 15,
    },
    {
      kind: 'task',
      title: 'Fotos novas do studio',
      description: 'Com a varanda e a vista, de manhã.',
      user: bruno,
      contact: contact('helena'),
      homes: [[home('aspicuelta')]],
      at: book.at(5, '09:00'),
    },
    visit('tatiana', 'perdizes', bruno, { at: book.at(-31, '10:00'), homes: [[home('perdizes'), true]] }),
    visit('caio', 'aspicuelta', bruno, {
      at: book.at(-9, '18:00'),
      homes: [[home('aspicuelta'), null]],
      canceled: true,
    }),
    ...earlier(visit, book, contact),
  ];
}

/** The visits and calls that the demo's older notifications open. */
function earlier(
  visit: (who: string, where: string, user: string, more: Partial<DemoItem> & Pick<DemoItem, 'at'>) => DemoItem,
  book: DemoBook,
  contact: (key: string) => number,
): DemoItem[] {
  const clients = ['caio', 'luiza', 'tatiana', 'andre', 'beatriz', 'rogerio'];
  // Pairs that must not be made again here, so that a key never stands for two items in the book.
  // Pairs made below are added as they come.
  const known = new Set([
    'andre-sumare',
    'beatriz-perdizes',
    'tatiana-aspicuelta',
    'tatiana-perdizes',
    'caio-aspicuelta',
    'paulo-aspicuelta',
  ]);
  // Goes through 34 combinations: the contacts in turn and every third home, starting again at the
  // front when a list ends. Pairs already known drop out, so fewer items may result.
  return Array.from({ length: 34 }, (_, i) => ({
    who: clients[i % clients.length]!,
    where: homes[(i * 3) % homes.length]!.key,
    i,
  })).flatMap(({ who, where, i }) => {
    const key = `${who}-${where}`;
    if (known.has(key)) return [];
    known.add(key);
    // The days go back from 5 to 28 days ago, and the hours run from 9:30 to 17:30 and start
    // again. For `i` = 10, 170 / 24 gives 7, so the item lies 12 days back at 10:30.
    const at = book.at(-5 - Math.floor((i * 17) / 24), `${String(9 + (i % 9)).padStart(2, '0')}:30`);
    // Every third combination becomes a call and the others visits. A call has the home only in
    // its key, not among its homes.
    if (i % 3) return visit(who, where, ana, { at });
    return {
      key,
      kind: 'call' as const,
      title: `Ligar para ${nameOf(who)}`,
      user: ana,
      contact: contact(who),
      at,
      minutes: 15,
    };
  });
}

/**
 * A repeated task: `from` and `minutes` give the time and length of the first item, and
 * `recurring` says how it repeats.
 */
interface DemoSeries {
  title: string;
  user: string;
  from: string;
  minutes: number;
  recurring: Recurring;
}

/** Weekly and monthly tasks. */
export function demoSeries({ story, administrator }: DemoAgency, book: DemoBook): DemoSeries[] {
  // The part that all series here share, so that they end by the same rule.
  const always = { until: '' } as const;
  const meeting: DemoSeries = {
    title: 'Reunião da equipe',
    user: administrator,
    from: book.at(-56, '09:00'),
    minutes: 45,
    recurring: { freq: 'weekly', ...always, by_day: ['mo'] },
  };
  // The team meeting belongs to every story that asks for series; the other tasks have users of
  // the `homes` story.
  if (story !== 'homes') return [meeting];
  // The series start 30 to 90 days back, so that the calendar also shows past items, which are
  // marked done after the series is created. An `interval` of 2 makes the sales duty fall on every
  // other Saturday.
  return [
    meeting,
    {
      title: 'Plantão de vendas',
      user: bruno,
      from: book.at(-42, '09:00'),
      minutes: 240,
      recurring: { freq: 'weekly', interval: 2, ...always, by_day: ['sa'] },
    },
    {
      title: 'Fechar os repasses do mês',
      user: 'rafael-antunes',
      from: book.at(-90, '14:00'),
      minutes: 120,
      recurring: { freq: 'monthly', ...always, by_day: ['0fr'] },
    },
    {
      title: 'Revisar os anúncios',
      user: 'thiago-barreto',
      from: book.at(-30, '17:00'),
      minutes: 30,
      recurring: { freq: 'weekly', ...always, by_day: ['we'] },
    },
  ];
}
