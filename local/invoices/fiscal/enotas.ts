/*
 * Plays the part of the eNotas provider for the city search, the requirements of a city hall and
 * the upload of a certificate. The first two answer from the fixed list in `CITIES`, which is
 * parsed once when the module loads. The upload writes to the agency's integration settings, which
 * it creates if there are none yet.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { newENotas } from '#integrations/integration-defaults';
import type { ENotasCity, PrefeituraCaracteristicas } from '#invoices/enotas.service';
import { integrationOf, saveIntegration } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyParameters, sayFor } from '#local/settings/parameters';
import type { Say } from '#local/settings/starting-words';

/** Cities with their numbers in the national register. The provider can't issue in cities in brackets. */
const CITIES: Record<string, string> = {
  SP:
    '3550308 São Paulo, 3548500 Santos, 3509502 Campinas, 3518800 Guarulhos, 3548708 São Bernardo do Campo, 3547809 Santo André, 3534401 Osasco, ' +
    '3518701 Guarujá, 3541000 Praia Grande, 3551009 São Vicente, 3543402 Ribeirão Preto, 3549904 São José dos Campos, 3505708 Barueri, (3506359 Bertioga)',
  RJ: '3304557 Rio de Janeiro, 3303302 Niterói',
  MG: '3106200 Belo Horizonte, 3170206 Uberlândia',
  PR: '4106902 Curitiba',
  SC: '4205407 Florianópolis, 4202008 Balneário Camboriú, 4209102 Joinville',
  RS: '4314902 Porto Alegre',
  BA: '2927408 Salvador, (2933307 Vitória da Conquista)',
  PE: '2611606 Recife',
  CE: '2304400 Fortaleza',
  GO: '5208707 Goiânia',
  DF: '5300108 Brasília',
  ES: '3205309 Vitória',
};

/**
 * `(3506359 Bertioga)` becomes the code 3506359, the name Bertioga and `served: false`. Entries
 * are split at a comma and a space, so a name can't contain these.
 */
const cities = Object.entries(CITIES).flatMap(([state, list]) =>
  list.split(', ').map((entry): ENotasCity & { served: boolean } => {
    const [code = '', ...words] = entry.replace(/[()]/g, '').split(' ');
    const name = words.join(' ');
    return {
      db_id: code,
      name,
      fullname: `${name} - ${state}`,
      administrative_area_level_1: state,
      details: { codigonovo: code },
      served: !entry.startsWith('('),
    };
  }),
);

/**
 * The codes 1 to 3 come from the position, so a new order would change the meaning of stored
 * codes.
 */
const REGIMES = ['Microempresa municipal', 'Estimativa', 'Sociedade de profissionais'].map((nome, i) => ({
  codigo: String(i + 1),
  nome,
}));

/** Invents what the provider says about a city hall. Undefined if it can't issue there. */
function prefeituraOf(code: string, say: Say): PrefeituraCaracteristicas | undefined {
  // A city in brackets is treated like an unknown code, and the request for its parameters ends
  // with 404.
  const city = cities.find((one) => one.db_id === code && one.served);
  if (!city) return undefined;
  // São Paulo has other requirements than most cities.
  const capital = code === '3550308';
  return {
    nomeCidade: city.name,
    tipoAutenticacao: capital ? 1 : 2,
    assinaturaDigital: capital ? 2 : 0,
    regimeEspecialTributacao: capital ? 0 : 1,
    codigoServicoMunicipal: 2,
    itemListaServicoLC116: capital ? 0 : 2,
    regimesEspecialTributacao: capital ? [] : REGIMES,
    suportaCancelamento: code !== '3548500',
    helpDescricaoServico: say('Descreva o serviço como ele deve aparecer na nota.'),
    helpItemListaServico: say('Administração de imóveis: 17.12. Intermediação: 10.05.'),
    simulated: true,
  };
}

export function registerENotas(services: Services): void {
  const { api } = services;
  api.get('/enotas/cidades', {}, ({ query }) => {
    // Both sides are folded, so accents don't matter. An empty search must be caught below,
    // because each name includes the empty string. "Santo" finds Santos and Santo André.
    const text = foldAccents((query['search_text'] ?? '').trim());
    const found = cities.filter((city) => text && foldAccents(city.name).includes(text));
    // Cities that aren't served are found too, without a hint in the answer. Their parameters are
    // what gets refused.
    return { cities: found.map(({ served: _, ...city }) => city) };
  });
  api.get(
    '/enotas/parametros/:code',
    {},
    ({ database, params }) =>
      prefeituraOf(params['code']!, sayFor(services, database)) ?? refuse(404, 'enotas_city_not_implemented'),
  );
  api.postForm('/enotas/certificado-digital', { admin: true }, ({ database, form: { files, fields } }) => {
    const file = files.find((one) => one.field === 'arquivo') ?? refuse(400, 'enotas_error_certificate');
    // The password isn't stored. The real provider would check it.
    if (!/\.(pfx|p12)$/i.test(file.name) || !file.content.length || !fields['senha'])
      refuse(400, 'enotas_error_certificate');
    // The first upload starts from the default settings, filled with the agency's data.
    const entry =
      integrationOf(services, database, 'eNotas') ?? newENotas(agencyParameters(services, database).real_estate_data);
    // A certificate with "vencido" in its name counts as expired.
    const recusado = /vencido/i.test(file.name);
    // The content only has to be non-empty and isn't stored here: the settings get the file's name
    // and a random key. `recusado` is absent, not false, for an accepted certificate.
    const certificadoDigital = { nome: file.name, blob_key: crypto.randomUUID(), ...(recusado && { recusado }) };
    // Spreading `entry` keeps the other settings, such as the counters of the notas fiscais.
    saveIntegration(services, database, 'eNotas', { ...entry, certificadoDigital });
    return certificadoDigital;
  });
}
