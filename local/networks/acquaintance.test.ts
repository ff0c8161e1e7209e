/*
 * Tests whom a newly signed-up user may see and chat with, and what partners and strangers learn
 * about people and networks. Requests go through both the REST API and the live socket, since the
 * two must agree on who knows whom. Each test gets a new server and a new account, because joining
 * a network or sharing a proposal changes what that account may see.
 */
import { roomIdOf } from '#chat/chat-room';
import { openSocket } from '#local/live/test-socket';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import type { Network } from '#networks/network';
import { EVERYBODY } from './network-records.ts';
import { proposalRecords, type StoredProposal } from './proposal-records.ts';

const EMAIL = 'xisto@fora.exemplo';
const PASSWORD = 'uma-senha';
const ANA = 'ana-martins';
const BRUNO = 'bruno-nakamura';

let server: TestServer;
let xisto: TestClient;
let own: { uid: string; database: string };
beforeEach(async () => {
  server = await startTestServer();
  const signup = { email: EMAIL, password: PASSWORD, profile: { firstname: 'Xisto' } };
  const initial_config = { account_type: 'estate_agent' };
  own = (await server.as('ana').post<typeof own>('/signup', { signup, initial_config })).body;
  xisto = server.as(EMAIL, own.database, PASSWORD);
});
afterEach(() => server.close());

const join = (network: string): unknown => xisto.post(`/network/rede:${network}/members`, { user_id: own.uid });
const invite = (): unknown =>
  server.as('ana').post('/networks', { network: { name: 'Nova', other_members: [{ ...own, user_id: own.uid }] } });
/**
 * Inserts the proposal directly into the records under `EVERYBODY`, with only the two agencies
 * that it links.
 */
const propose = (): unknown =>
  proposalRecords(server.services).insert(EVERYBODY, {
    owner: 'serra-azul',
    member_database: own.database,
  } as StoredProposal);

// Each row names a way to meet, the people known afterwards and the status for reading the other
// agency. Asking to join or being invited changes nothing yet; only a shared network or proposal
// adds the broker and opens the agency with 200.
it.each<[string, meet: () => unknown, knows: string[], agency: number]>([
  // Ana owns a network.
  ['a stranger', () => undefined, [ANA], 403],
  ['who asks to join', () => join('lancamentos-sp'), [ANA], 403],
  ['who is invited', invite, [ANA], 403],
  ['who shares a network', () => join('imoveis-sem-fronteiras'), [ANA, BRUNO], 200],
  ['who shares a proposal', propose, [ANA, BRUNO], 200],
])('lets %s see the people they know, and chat with them', async (_, meet, knows, agency) => {
  await meet();
  const { ask } = await openSocket(server, EMAIL, PASSWORD);
  for (const uid of [ANA, BRUNO]) {
    server.services.values.set(`usersProfile/${uid}`, { status: 'online' });
    const users = { [uid]: true, [own.uid]: true } as const;
    const chatId = roomIdOf(users);
    const message = { userFrom: own.uid, content: 'Oi' };
    // Tries the profile, the online status, a chat room and a message, in this order. A refused
    // watch shows as missing data, a refused write as an error.
    const may = [
      !!(await ask({ do: 'watch-document', collection: 'usersProfile', document: uid })).data,
      !!(await ask({ do: 'watch-value', path: `usersProfile/${uid}` })).data,
      !(await ask({ do: 'set-document', collection: 'chatUser', document: chatId, data: { users, chatId } })).error,
      !(await ask({ do: 'set-document', collection: `chat/${chatId}/messages`, document: 'm', data: message })).error,
    ];
    // All four answers must agree: four times true for a known person, four times false for anyone
    // else.
    expect(may, uid).toEqual(may.map(() => knows.includes(uid)));
  }
  // Knowing some people doesn't allow watching the status of all users at once.
  expect((await ask({ do: 'watch-value', path: 'usersProfile' })).data).toBeNull();
  expect((await xisto.get('/real-estate/serra-azul')).status).toBe(agency);
});

it('hides papers and other agencies from partners, also in searches', async () => {
  server.services.documents.update('usersProfile', ANA, { cpf: '123', address: { address: 'Rua A', state: 'SP' } });
  const { ask } = await openSocket(server, 'diego@kavori.local');
  const { data } = await ask({ do: 'watch-document', collection: 'usersProfile', document: ANA });
  expect(data).toMatchObject({ fullname: 'Ana Martins', address: { state: 'SP' }, databases: ['serra-azul'] });
  // The partner sees the state but not the street, and no agency of this person other than the
  // shared one.
  expect(JSON.stringify(data)).not.toMatch(/cpf|Rua A|porto-servicos/);
  const found = async (where: object): Promise<unknown> =>
    (await ask({ do: 'watch-query', collection: 'usersProfile', where })).changes;
  expect(await found({ email: 'ana@kavori.local' })).toMatchObject([{ id: ANA }]);
  // Searching by a hidden field must find nothing, as a hit would confirm its value.
  expect(await found({ cpf: '123' })).toEqual([]);
});

it('shows a stranger the members of an open network, only their number in a private one, and the address of owners', async () => {
  const { body: listed } = await xisto.get<Network[]>('/networks/existing');
  const body = await Promise.all(
    listed.map(async ({ database }) => (await xisto.get<Network>(`/network/${database}`)).body),
  );
  expect(listed.flatMap(({ members }) => members)).toEqual([]);
  expect(JSON.stringify([listed, body.map((network) => network.members)])).not.toContain('@kavori.local');
  expect(body.filter((network) => !network.user_owner_email)).toEqual([]);
  // With 0 members returned for a private network, its total still tells how many there are.
  for (const network of body) expect(network.members).toHaveLength(network.private ? 0 : network.total_members);
  // Makes sure that the data has a private network with members, as otherwise the check above
  // would prove nothing about hiding them.
  expect(body.filter((network) => network.private && network.total_members)).not.toEqual([]);
  expect((await xisto.get(`/networks?uid=${BRUNO}`)).body).toMatchObject({ networks_active: { networks: [] } });
});
