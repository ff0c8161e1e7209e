/*
 * Defines pipeline plans as plain data and turns them into stored groups and stages. A plan passes
 * through addPipeline, which inserts the group first because each stage stores the group's key.
 * For a new agency, writeStartingPipelines picks the plans by account type, passes their words
 * through `say`, adds them in order and then inserts the lost reasons.
 */
import type { PipelineType } from '#deals/deal-enums';
import { usualRadarRange } from '#deals/pipelines/pipeline';
import type { Services } from '#local/services';
import type { Say } from '#local/settings/starting-words';
import { lostReasons } from './lost-reasons.ts';
import { pipelineGroups, pipelineStages, type StoredGroup, type StoredStage } from './pipeline-records.ts';

export interface PipelinePlan {
  name: string;
  initials: string;
  type: PipelineType;
  stages: string[];
  /** Indexes of stages: `lease` allows releasing the lease online; from `holds` on, reserves don't expire. */
  lease?: number;
  holds?: number;
}

export const SALES: PipelinePlan = {
  name: 'Vendas',
  initials: 'VND',
  type: 'default',
  stages: ['Novo contato', 'Atendimento', 'Visita', 'Proposta', 'Documentação', 'Escritura'],
  holds: 4,
};
export const RENTALS: PipelinePlan = {
  name: 'Locação',
  initials: 'LOC',
  type: 'default',
  stages: ['Novo contato', 'Atendimento', 'Visita', 'Proposta', 'Análise de crédito', 'Contrato'],
  lease: 3,
  holds: 4,
};
export const PROPOSALS: PipelinePlan = {
  name: 'Propostas de serviço',
  initials: 'PRO',
  type: 'others',
  stages: ['Pedido recebido', 'Vistoria', 'Proposta enviada', 'Assembleia', 'Assinatura'],
};

/**
 * Keeps the name, initials and type of PROPOSALS; only the stages differ. A change to those shared
 * fields there also applies here.
 */
const SERVICES: PipelinePlan = {
  ...PROPOSALS,
  stages: ['Pedido recebido', 'Atendimento', 'Proposta enviada', 'Negociação', 'Assinatura'],
};

const REASONS = ['Preço acima do orçamento', 'Não respondeu mais'];

/** Adds a pipeline group with its stages. The agency's first group becomes the default. */
export function addPipeline(
  services: Services,
  database: string,
  { name, initials, type, stages, lease, holds }: PipelinePlan,
  teams: number[] = [],
): { group: StoredGroup; stages: StoredStage[] } {
  const groups = pipelineGroups(services);
  // The count is taken while the arguments are built, before the insert, so 0 means that no group
  // exists yet.
  const group = groups.insert(database, {
    name,
    description_key: initials,
    next: 1,
    pipeline_type: type,
    default: groups.count(database) === 0,
    range_value: usualRadarRange,
    teams,
  });
  // Places count from 0, stored positions from 1. With SALES, `holds` is 4: places 0 to 3 have the
  // radar, while 4 and 5 keep their reserves. Without `holds`, no stage keeps reserves, and a
  // default pipeline has the radar in all stages. Without `lease`, no place matches.
  const columns = stages.map((stage, place) =>
    pipelineStages(services).insert(database, {
      group: group.db_id,
      name: stage,
      position: place + 1,
      digital_real_estate_allow_lease_create: place === lease,
      radar_enabled: type === 'default' && place < (holds ?? stages.length),
      network_sync: false,
      not_expires_reserves: holds !== undefined && place >= holds,
      stagnant_after: place === 0 ? 7 : 15,
    }),
  );
  return { group, stages: columns };
}

/** Adds the pipeline groups and lost reasons of a new agency. */
export function writeStartingPipelines(services: Services, database: string, accountType: string, say: Say): void {
  // The rest in `plan` carries type, `lease` and `holds` unchanged. The indexes stay right because
  // mapping the stages keeps their order and number. SALES comes before RENTALS, so it is the
  // default in an empty database.
  for (const { name, initials, stages, ...plan } of accountType === 'saas' ? [SERVICES] : [SALES, RENTALS])
    addPipeline(services, database, { ...plan, name: say(name), initials: say(initials), stages: stages.map(say) });
  for (const name of REASONS) lostReasons(services).insert(database, { name: say(name), active: true });
}
