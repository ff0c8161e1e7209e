/*
 * Checks the rules for menus and pop-ups through requests made as 'ana'. One server serves all the
 * tests, so what one test changes is still there for the next.
 */
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { SiteContent } from '#site/contents/site-content';
import type { SiteMenuEntry, SiteMenus } from '#site/menus/site-menu';
import type { SitePopup } from '#site/popups/site-popup';

let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

const mainMenu = async (): Promise<Record<string, SiteMenuEntry[]>> =>
  (await ana.get<SiteMenus>('/site-menus')).body['main-menu'];

it('refuses two groups of the same name in a menu', async () => {
  const add = async (menu: string): Promise<number> =>
    (await ana.post('/site-menus', { menu, title: 'Alugar' })).status;
  const [head] = (await mainMenu())['Comprar']!;
  const renamed = await ana.post(`/site-menu/main-menu/${head!.db_id}`, { ...head, group: 'Alugar', title: 'Alugar' });
  // The main menu already has 'Alugar', so renaming and adding both fail there; the footer menu
  // has no such group and accepts it.
  expect([renamed.status, await add('main-menu'), await add('footer-menu')]).toEqual([409, 409, 200]);
});

it('keeps a page linked while another menu entry links to it', async () => {
  const [first] = (await mainMenu())['Anuncie']!;
  // The copy keeps the content_id, so two entries link to the page and the page must point to this
  // one once the first is deleted.
  const second = await ana.post<{ db_id: number }>('/site-menus', { ...first, group: 'Comprar', group_item: 'Venda' });
  await ana.delete(`/site-menu/main-menu/${first!.db_id}`);
  expect((await ana.get<SiteContent>(`/site-content/${first!.content_id}`)).body).toMatchObject({
    menu_id: { 'main-menu': second.body.db_id },
    linked_menu: true,
  });
});

it('shows a pop-up for the whole of its first and last day, in Brazilian time', async () => {
  const site_popup = { title: 'Feirão', start_date: '2026-03-01', end_date: '2026-03-01' };
  // Brazilian time here is three hours behind UTC, so the day ends one millisecond before 03:00
  // UTC on 2 March.
  expect((await ana.post<SitePopup>('/sites-popup-templates', { site_popup })).body).toMatchObject({
    start_date: '2026-03-01T03:00:00.000Z',
    end_date: '2026-03-02T02:59:59.999Z',
  });
});
