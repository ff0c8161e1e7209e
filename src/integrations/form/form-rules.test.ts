/*
 * Checks the settings forms of integrations without rendering them: most cases open a draft with a
 * partial entry, change it through its fields or signals, and compare the fields in error or the
 * merged entry. The rest call pure functions for code prefixes, addresses, picture prices and ages
 * of conversations with tables of input and result. The draft cases share two helpers, and the
 * order inside them matters: a draft has to be opened before its fields are read, because the
 * current kind decides which fields count.
 */
import { TestBed } from '@angular/core/testing';
import type { PrefeituraCaracteristicas } from '#invoices/enotas.service';
import { checkConversationDate } from '../conversations/conversation-age';
import type { Integration } from '../integration';
import type { IntegrationKind } from '../integration-kinds';
import { buildMakeUrl } from '../page/make-address';
import { IntegrationDraft } from './integration-draft';
import { picturePrices } from './messages/picture-prices';
import { authorizationAddress, codePrefix } from './networks/network-rules';

/**
 * The cast lets a case pass just the properties it is about; `open` runs them through
 * `fillIntegration` before they reach the fields.
 */
function opened(kind: IntegrationKind, entry: object): IntegrationDraft {
  TestBed.configureTestingModule({ providers: [IntegrationDraft] });
  const draft = TestBed.inject(IntegrationDraft);
  draft.open(kind, entry as Integration);
  // `mayChange` starts as false, which disables the whole form, and disabled fields aren't
  // validated. Without this line no case would find an error.
  draft.mayChange.set(true);
  return draft;
}

/**
 * Gives the last key of each field in error, so a nested `serieNFe` appears without its parent.
 * The set counts a field once even if several of its rules fail.
 */
const wrongFields = (draft: IntegrationDraft): string[] => [
  ...new Set(
    draft
      .fields()
      .errorSummary()
      .map(({ fieldTree }) => String(fieldTree().keyInParent())),
  ),
];

// The two blanks in `api_key` would pass `required` and are caught by the extra rule for blank
// text. An approved bank slip that is switched off needs nothing, and 1000 exceeds the limit of
// 100 while 5 is within it.
it.each<[IntegrationKind, object, string[]]>([
  ['mailChimp', { active: true, api_key: '  ', audience_id: 'a1' }, ['api_key', 'server_prefix']],
  ['mailChimp', { active: false }, ['api_key', 'audience_id', 'server_prefix']],
  ['PJBank', { active: false }, []],
  ['kavoriERP', { active: true }, []],
  ['kavoriBankSlip', { name_or_company_name: 'Serra' }, ['cpf_cnpj', 'account']],
  ['kavoriBankSlip', { status: 'active', active: false }, []],
  ['whatsapp', { property_match_buy: 1000, property_match_rent: 5 }, ['property_match_buy']],
  ['eNotas', { active: true }, []],
])('%s with %j lacks %j', (kind, entry, wrong) => {
  // Errors come in the order of the form, so both lists are sorted before they are compared.
  expect(wrongFields(opened(kind, entry)).sort()).toEqual(wrong.sort());
});

it('requires the fields for service invoices that the city hall needs in the current environment', () => {
  const firm = {
    razaoSocial: 'Serra',
    cnpj: '1',
    inscricaoMunicipal: '2',
    email: 'a@b.c',
    descricaoServico: 'Aluguel',
  };
  const draft = opened('eNotas', {
    ...firm,
    active: true,
    producao: true,
    endereco: { cep: '1', logradouro: 'Rua', bairro: 'Centro' },
    configuracoesNFSeProducao: { usuarioAcessoProvedor: 'serra' },
    configuracoesNFSeHomologacao: { serieNFe: '' },
  });
  // The active entry has a user name but no password, so this way of logging in reports the
  // password alone. `itemListaServicoLC116` is empty too, but its 1 doesn't make it required.
  draft.cityHall.set({
    tipoAutenticacao: 2,
    codigoServicoMunicipal: 2,
    itemListaServicoLC116: 1,
  } as PrefeituraCaracteristicas);
  expect(wrongFields(draft).sort()).toEqual(['codigoServicoMunicipal', 'senhaAcessoProvedor']);
  draft.fields.eNotas.active().value.set(false);
  // Switching off drops the login and the firm's fields, but the series of the environment in use
  // stays required. The empty series under `configuracoesNFSeHomologacao` isn't reported, as
  // `producao` is true.
  draft.fields.eNotas.configuracoesNFSeProducao.serieNFe().value.set('');
  expect(wrongFields(draft)).toEqual(['serieNFe']);
});

it("copies an entry without its earlier requests, and doesn't treat automatic changes as edits", () => {
  const given = { active: true, sync_devolus: true, api_key: 'a' };
  const draft = opened('devolusVistoria', given);
  draft.adjust('devolusVistoria', (entry) => ({ ...entry, api_key: 'b' }));
  // `adjust` edits the opened entry along with the draft, so the two still match after `api_key`
  // became "b".
  expect([draft.entry(), draft.isChanged()]).toEqual([expect.objectContaining({ sync_devolus: false }), false]);
  draft.fields.devolusVistoria.active().value.set(false);
  expect([given.active, draft.isChanged()]).toEqual([true, true]);
});

it("takes over what others have stored, and keeps the user's edits", () => {
  const given = { api_key: 'old', active: false, status: 'in_approval', cpf_cnpj: '1' };
  const draft = opened('kavoriBankSlip', given);
  draft.fields.kavoriBankSlip.cpf_cnpj().value.set('2');
  draft.catchUp({ ...given, active: true, status: 'active', cpf_cnpj: '3' } as unknown as Integration);
  // `cpf_cnpj` was 1 when read, 2 by the user and 3 on the server: the user's 2 stays. `active`
  // and `status` were untouched, so the stored values win. The draft still counts as changed
  // because 2 now differs from 3.
  expect(draft.entry()).toMatchObject({ api_key: 'old', active: true, status: 'active', cpf_cnpj: '2' });
  expect([draft.wasActive(), draft.isChanged()]).toEqual([true, true]);
});

it('also disables numbers and days for users who may not change the entry', () => {
  const draft = opened('whatsapp', { property_match_buy: 3 });
  draft.mayChange.set(false);
  const { property_match_buy, notification_overdue_invoice_to_tenant } = draft.fields.whatsapp;
  // The count is 3, not 0, so its own rule for disabling doesn't apply and the result comes from
  // `mayChange`.
  expect([property_match_buy().disabled(), notification_overdue_invoice_to_tenant().disabled()]).toEqual([true, true]);
});

const typed = { code_type: 'property', auto_generate: false };
const others = { code_type: 'contact', auto_generate: true };
// Without codes the kept prefix stays. With codes, one like `typed` must be among them, at any
// position, or the prefix is emptied; "ORL" fills in when such a code exists but no prefix was
// kept.
it.each([
  [[], 'X', 'X'],
  [[others], 'X', ''],
  [[others, typed], '', 'ORL'],
  [[others, typed], 'X', 'X'],
  [[typed, others], 'X', 'X'],
])('with the codes %j the prefix "%s" becomes "%s"', (codes, kept, prefix) => {
  expect(codePrefix(codes, kept, 'ORL')).toBe(prefix);
});

it('gives the network the address to return to, and no secret', () => {
  const details = { client_id: 'k', client_secret: 'secret', token_params: 'serra.1' };
  const hosts = { oruloUrl: 'https://rede.exemplo', apiUrl: 'https://api.exemplo/v1' };
  const address =
    'https://rede.exemplo/oauth/authorize?client_id=k&response_type=code&redirect_uri=https://api.exemplo/v1/orulo/auth';
  expect(authorizationAddress(details, hosts, undefined)).toBe(address);
  expect(authorizationAddress(details, hosts, 'serra')).toBe(`${address}?auth_token=serra.1`);
});

it("keeps an agency's full name in the request for automations", () => {
  const address = buildMakeUrl('https://form.exemplo', {
    phoneNumber: '+55 11',
    userName: '',
    realEstate: 'Rocha & Filhos #1',
  });
  // Reading the address back shows that the values were escaped: a bare "+" would become a space,
  // "&" would split the name and "#" would cut it off.
  expect([...new URL(address).searchParams.values()]).toEqual(['+55 11', '', 'Rocha & Filhos #1']);
});

it.each([
  [100, 5, 10],
  [3, 0.15, 0.3],
  [0, 0, 0],
])('the pictures of %i contacts cost from %f to %f', (contacts, lowest, highest) => {
  // The comparison is exact, so plain products wouldn't do: 3 * 0.05 gives 0.15000000000000002.
  expect(picturePrices(contacts)).toEqual({ lowest, highest });
});

it.each([
  [0, '0m'],
  [3600, '60m'],
  [3660, '2h'],
  [-1800, '30m'],
  [86_400, '24h'],
  [86_401, ''],
])('a conversation of %i seconds ago reads "%s"', (seconds, age) => {
  // Up to 60 minutes the age is in minutes, then in hours rounded up, so 61 minutes read "2h". A
  // negative distance counts like a positive one, and one second past 24 hours gives an empty
  // text.
  expect(checkConversationDate(new Date(0), new Date(seconds * 1000))).toBe(age);
});
