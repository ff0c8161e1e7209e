/*
 * Fills the notification lists of two demo stories. The exported function picks the lists that
 * belong to the agency's story, turns the relative ages of the entries into dates, and hands the
 * results to the `tell` callback one by one. Names and addresses in the texts come from the story
 * data, while the ids and codes in the links come from the book, so the book has to hold those
 * records before this runs. Building the administrator's list for the homes story also stores the
 * report that one of its entries opens.
 */
import type { StoredContract } from '#local/contracts/contract-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { customers, homes, people } from '#local/demo/story';
import type { Services } from '#local/services';
import type { NewNotification } from '#notifications/notification';

/** `ago` is the notification's age in hours; `eventAfter` the hours from then until its event. */
type Demo = NewNotification & { ago: number; eventAfter?: number };
interface Key {
  db_id: number;
  code: string;
}
/**
 * Finds a record by its kind and its key in the story, for example `calendar_item` and
 * `andre-sumare`.
 */
type Find = (kind: string, key: string) => Key;

const HOUR = 3_600_000;

/**
 * Searches people before customers, so a person wins if both use the same key. An unknown key
 * throws, because the result of `find` is destructured without a check.
 */
const nameOf = (key: string): string => {
  const { name } = [...people, ...customers].find((person) => person.key === key)!;
  // A name can also be a list of parts, which are joined with spaces.
  return typeof name === 'string' ? name : name.join(' ');
};
/**
 * Gives the address line used in descriptions and in the report. As with names, a key that is not
 * in the story throws.
 */
const placeOf = (key: string): string => {
  const { address, neighborhood } = homes.find((home) => home.key === key)!;
  return `${address} · ${neighborhood}`;
};

/** The time in São Paulo, rounded to half an hour. */
function clock(time: number): string {
  // Rounds to the nearest multiple of 30 minutes: 14:44 becomes 14:30, and 14:45 becomes 15:00.
  // Without this, event times derived from the current time would show odd minutes.
  const half = new Date(Math.round(time / (HOUR / 2)) * (HOUR / 2));
  // The time zone is fixed, so the result doesn't depend on the zone of the machine that runs the
  // demo.
  return half.toLocaleTimeString('pt-BR', { hour: '2-digit', minute: '2-digit', timeZone: 'America/Sao_Paulo' });
}

/**
 * Stores a small HTML report and returns what `files.put` gives back, which the notification about
 * the report uses as its `url`.
 */
function commissions({ files }: Services): string {
  // The two amounts add up to 87.400,00. The notification that opens this report states that total
  // and the number of rows in its own text, so change them together.
  const rows = [
    ['Bruno Nakamura', placeOf('bela-vista'), '3.100,00'],
    ['Ana Martins', placeOf('moema'), '84.300,00'],
  ];
  const table = rows.map((row) => `<tr>${row.map((cell) => `<td>${cell}</td>`).join('')}</tr>`).join('');
  const page = `<!doctype html><html lang="pt-BR"><meta charset="utf-8"><title>Comissões</title>
    <style>body{font:14px system-ui;margin:40px}td,th{padding:8px 24px 8px 0;text-align:left}td:last-child{text-align:right}</style>
    <h1>Comissões a pagar</h1><table><tr><th>Corretor<th>Imóvel<th>R$</tr>${table}</table>`;
  return files.put('reports/commissions.html', 'text/html; charset=utf-8', Buffer.from(page));
}

/**
 * The administrator's list in the homes story, newest first, as `write` expects. Entries without
 * `read` become unread through the defaults of `notify`. An age plus an `eventAfter` places the
 * event relative to now: the first entry is 0.2 hours old with an event 0.9 hours after it, so the
 * visit is still 0.7 hours ahead, while the call from 3 hours ago with 0.5 was due 2.5 hours ago.
 */
function forAna(services: Services, find: Find): Demo[] {
  return [
    {
      ago: 0.2,
      type: 'reminder_shortly',
      title: `Visita com ${nameOf('andre')}`,
      description: `${nameOf('andre')}\n${placeOf('sumare')}`,
      eventAfter: 0.9,
      link: { type: 'Calendar', db_id: find('calendar_item', 'andre-sumare').db_id, calendar_type: 'visit' },
    },
    {
      ago: 0.8,
      type: 'system',
      action: 'open_report',
      title: 'O relatório de comissões está pronto',
      description: 'São <b>2 comissões</b> a pagar nos próximos dias, no total de R$ 87.400,00.',
      url: commissions(services),
    },
    {
      ago: 1.5,
      type: 'temp_access',
      action: 'revoke_access',
      title: 'O suporte pode ver os dados da imobiliária',
      description:
        'O suporte do Kavori tem acesso temporário para examinar a importação de contatos. Revogue quando quiser.',
      link: { db_id: 'suporte-kavori' },
    },
    {
      ago: 3,
      type: 'call',
      title: `Ligar para ${nameOf('sabor')}`,
      description: `${nameOf('sabor')}\nCombinar a renovação da loja da Rua Harmonia.`,
      eventAfter: 0.5,
      link: { type: 'Calendar', db_id: find('calendar_item', 'sabor').db_id, calendar_type: 'call' },
    },
    {
      ago: 5,
      type: 'system',
      action: 'open_deal',
      title: 'Proposta recebida',
      description: `${nameOf('andre')} oferece <b>R$ 2.280.000,00</b> pela casa da Rua Cayowaá, 918.`,
      link: {
        type: 'Deal',
        db_id: find('deal', 'andre-sumare').db_id,
        db_key: String(find('deal', 'andre-sumare').db_id),
      },
    },
    {
      ago: 9,
      type: 'system',
      action: 'open_invoice',
      title: 'Boleto em atraso',
      description: `${nameOf('luiza')} ainda não pagou o aluguel de <b>R$ 3.100,00</b> da Rua Itapeva, 286.`,
      link: { type: 'Invoice', db_id: find('invoice', 'bela-vista').db_id },
    },
    {
      ago: 23,
      read: true,
      type: 'reserve_expired',
      title: 'A reserva venceu',
      description: `O imóvel está livre para outros clientes: ${placeOf('aspicuelta')}`,
      link: { type: 'PropertyReserve', db_id: find('reserve', 'aspicuelta').db_id },
    },
    {
      ago: 46,
      type: 'property_review',
      title: 'Confirme os dados do imóvel',
      description: `O valor não é revisto há 90 dias: ${placeOf('perdizes')}`,
      code: find('property', 'perdizes').code,
      link: { type: 'Property', db_id: find('property', 'perdizes').db_id },
    },
    {
      ago: 50,
      read: true,
      type: 'system',
      action: 'open_lease',
      title: 'Reajuste de aluguel em 30 dias',
      description: `O aluguel de ${nameOf('rogerio')} será reajustado pelo IGP-M.\n${placeOf('paulista')}`,
      link: { type: 'Lease', lease_code: find('lease', 'paulista').code },
    },
    {
      ago: 75,
      read: true,
      type: 'system',
      action: 'open_landlord_account',
      title: 'Aluguel a repassar',
      description: `${nameOf('helena')} tem <b>R$ 3.864,00</b> a receber do aluguel da Rua Capote Valente, 432.`,
      link: { type: 'LandlordAccount', landlord_account_id: find('landlord_account', 'helena').db_id },
    },
    {
      ago: 80,
      read: true,
      type: 'system',
      action: 'open_dimob',
      title: 'Confira a DIMOB',
      description: 'Os aluguéis do ano passado estão prontos para a declaração.',
    },
    {
      ago: 98,
      read: true,
      type: 'system',
      action: 'open_contact',
      title: 'Aniversário',
      description: `${nameOf('rogerio')} faz aniversário amanhã.`,
      link: { type: 'Person', ...find('contact', 'rogerio') },
    },
  ];
}

/**
 * The list of the second user, also newest first. It needs no services, because none of its
 * entries stores a file.
 */
function forBruno(find: Find): Demo[] {
  // Looked up once, since the entry for the new lead needs both values: the code on the
  // notification itself and the id in its link.
  const lead = find('contact', 'camila');
  return [
    {
      ago: 0.4,
      type: 'visit',
      title: `Visita com ${nameOf('beatriz')}`,
      description: `${nameOf('beatriz')}\n${placeOf('perdizes')}`,
      eventAfter: 1.5,
      link: { type: 'Calendar', db_id: find('calendar_item', 'beatriz-perdizes').db_id, calendar_type: 'visit' },
    },
    {
      ago: 2,
      type: 'system',
      action: 'property_match',
      title: 'Imóvel novo para os seus clientes',
      description: 'Um imóvel que <b>entrou nesta semana</b> serve para negócios seus.',
    },
    {
      ago: 4,
      type: 'system',
      title: 'Novo lead',
      description: `${nameOf('camila')} procura um apartamento de dois quartos em Pinheiros.`,
      code: lead.code,
      link: { type: 'Lead', db_id: lead.db_id },
    },
    {
      ago: 26,
      read: true,
      type: 'reminder_tomorrow',
      title: `Enviar a ficha do studio a ${nameOf('tatiana')}`,
      description: nameOf('tatiana'),
      eventAfter: 20,
      link: { type: 'Calendar', db_id: find('calendar_item', 'tatiana-aspicuelta').db_id, calendar_type: 'task' },
    },
    {
      ago: 52,
      read: true,
      type: 'system',
      action: 'open_contact',
      title: 'Um contato passou para você',
      description: `Ana Martins passou ${nameOf('regina')} para os seus cuidados.`,
      link: { type: 'Person', ...find('contact', 'regina') },
    },
  ];
}

/** Notifications of earlier weeks, to fill several pages. */
function earlier(find: Find): Demo[] {
  const clients = ['caio', 'luiza', 'tatiana', 'andre', 'beatriz', 'rogerio'];
  // Ages start at 120 hours, after the oldest entry of the administrator's list (98), and grow by
  // 17 to 681 for the last one. The joined list therefore stays in order, newest first.
  return Array.from({ length: 34 }, (_, i) => {
    // The client changes with each step and the home moves on by three, both wrapping around. The
    // pair also forms the key of the calendar item in the link, so changing the clients, the homes
    // or the step changes which items the book must hold.
    const [client, home] = [clients[i % clients.length]!, homes[(i * 3) % homes.length]!.key];
    // One in three is a call. For i = 7 the client is `luiza`, the entry is a visit (7 % 3 = 1),
    // its age is 239 hours and its event comes 3 hours after it.
    const visit = i % 3 > 0;
    return {
      ago: 120 + i * 17,
      read: true,
      done: true,
      type: visit ? 'visit' : 'call',
      title: `${visit ? 'Visita com' : 'Ligar para'} ${nameOf(client)}`,
      description: `${nameOf(client)}\n${placeOf(home)}`,
      eventAfter: 1 + (i % 5),
      link: {
        type: 'Calendar',
        db_id: find('calendar_item', `${client}-${home}`).db_id,
        calendar_type: visit ? 'visit' : 'call',
      },
    };
  });
}

/**
 * Writes the demo notifications for the agency's story. A story other than the two handled below
 * gets none.
 */
export function writeDemoNotifications(
  services: Services,
  { story, administrator }: DemoAgency,
  book: DemoBook,
  tell: (uid: string, notification: NewNotification) => void,
): void {
  const find: Find = (kind, key) => {
    const { db_id, code } = book.find<Key>(kind, key);
    // Copies just these two fields, because some entries spread the result into their link and
    // would otherwise carry the rest of the record along.
    return { db_id, code };
  };
  const write = (uid: string, demo: readonly Demo[]): void => {
    // Goes through a reversed copy, so the oldest entry is told first and records are added in the
    // order of their dates. The demo fields `ago` and `eventAfter` are taken out here and don't
    // reach the notification.
    for (const { ago, eventAfter, ...notification } of demo.toReversed()) {
      const date = Date.now() - ago * HOUR;
      // With `ago` 3 and `eventAfter` 0.5, an entry written at noon in São Paulo is dated 09:00
      // there and gets the hour 09:30. Without `eventAfter`, the spread adds nothing and there is
      // no `hour`.
      tell(uid, {
        ...notification,
        date: new Date(date).toISOString(),
        ...(eventAfter && { hour: clock(date + eventAfter * HOUR) }),
      });
    }
  };
  if (story === 'homes') {
    write(administrator, [...forAna(services, find), ...earlier(find)]);
    write('bruno-nakamura', forBruno(find));
  } else if (story === 'services') {
    const { code, end_at } = book.find<StoredContract>('contract', 'gonzaga');
    // Takes the date part of `end_at` and turns it round for Brazilian readers: 2030-03-31 becomes
    // 31/03/2030.
    const renewal = `O contrato com ${nameOf('gonzaga')} termina em ${end_at.slice(0, 10).split('-').toReversed().join('/')}.`;
    const link = { type: 'Contract', code };
    write(administrator, [
      { ago: 7, type: 'system', action: 'open_contract', title: 'Contrato a renovar', description: renewal, link },
    ]);
  }
}
