/*
 * Fills a demo agency's database with its deal boards, lost reasons and lead rotations, choosing
 * the data by the agency's story. A board is inserted before its stages, because a stage row
 * carries the id of its group, and both are then kept in the demo book under a short key. The
 * rotations look their board up by that key, so writeDemoPipelines has to run before
 * writeDemoRotations on the same book.
 */
import type { PipelineType } from '#deals/deal-enums';
import { usualRadarRange } from '#deals/pipeline';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import type { Services } from '#local/services';
import { userTeams } from '#local/users/teams';
import { lostReasons } from './lost-reasons.ts';
import { pipelineGroups, pipelineStages, type StoredGroup, type StoredStage } from './pipeline-records.ts';
import { dealRotations, type StoredRotation } from './rotation-records.ts';
import { nextRun } from './rotation-times.ts';
import { fillDealRotation } from '#deals/deal-rotation';

/**
 * Plan of one board, which becomes a group row plus one row per stage. The key is its name in the
 * demo book, and the order of the stages becomes their order on the board.
 */
interface DemoGroup {
  key: string;
  name: string;
  initials: string;
  type: PipelineType;
  stages: string[];
  /** Where a lease can be released online, and from where on reserves hold by themselves; places in the list. */
  lease?: number;
  holds?: number;
  team?: string;
}

/**
 * The first board of a story becomes the default one, so the order within a list matters.
 */
const GROUPS: Record<DemoAgency['story'], DemoGroup[]> = {
  homes: [
    {
      key: 'sales',
      name: 'Vendas',
      initials: 'VND',
      type: 'default',
      stages: ['Novo contato', 'Atendimento', 'Visita', 'Proposta', 'Documentação', 'Escritura'],
      holds: 4,
    },
    {
      key: 'rentals',
      name: 'Locação',
      initials: 'LOC',
      type: 'default',
      stages: ['Novo contato', 'Atendimento', 'Visita', 'Proposta', 'Análise de crédito', 'Contrato'],
      lease: 3,
      holds: 4,
    },
    {
      key: 'listings',
      name: 'Captação de imóveis',
      initials: 'CAP',
      type: 'cards',
      stages: ['Indicado', 'Contato com o proprietário', 'Avaliação', 'Fotos e anúncio'],
      team: 'Vendas',
    },
  ],
  services: [
    {
      key: 'proposals',
      name: 'Propostas de serviço',
      initials: 'PRO',
      type: 'others',
      stages: ['Pedido recebido', 'Vistoria', 'Proposta enviada', 'Assembleia', 'Assinatura'],
    },
  ],
  crowd: [{ key: 'sales', name: 'Vendas', initials: 'VND', type: 'default', stages: ['Novo contato', 'Atendimento', 'Visita', 'Proposta', 'Fechamento'] }],
};

export interface DemoPipeline {
  group: StoredGroup;
  stages: StoredStage[];
}

/** The agency's boards. Others find them in the book under "sales", "rentals" and so on. */
export function writeDemoPipelines(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  for (const [i, { key, name, initials, type, stages, lease, holds, team }] of GROUPS[story].entries()) {
    // The team is searched by its lowercased name, so 'Vendas' is looked up as 'vendas'. A board
    // without a team gets an empty list.
    const teams = team ? userTeams(services).all(database, { name: team.toLowerCase() }) : [];
    const group = pipelineGroups(services).insert(database, {
      name,
      description_key: initials,
      next: 1,
      pipeline_type: type,
      default: i === 0,
      range_value: usualRadarRange,
      teams: teams.map((one) => one.db_id),
    });
    // The places lease and holds count from 0, while the stored position counts from 1. For
    // 'rentals', lease 3 marks 'Proposta' (position 4), and holds 4 turns the radar on for places
    // 0 to 3 and keeps reserves from expiring in places 4 and 5. Without holds, a 'default' board
    // has the radar on every stage. The result keeps the list order, so a plan's stage index also
    // finds the stored row.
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
    book.keep<DemoPipeline>('pipeline', key, { group, stages: columns });
  }
}

const REASONS: Record<DemoAgency['story'], string[]> = {
  homes: [
    'Comprou com outra imobiliária',
    'Preço acima do orçamento',
    'Financiamento não aprovado',
    'Desistiu de mudar',
    'Não respondeu mais',
    'Proprietário recusou a proposta',
    'Imóvel vendido a outro cliente',
  ],
  services: ['Preço acima do orçamento', 'Assembleia recusou', 'Ficou com a administradora atual', 'Não respondeu mais'],
  crowd: ['Preço acima do orçamento', 'Não respondeu mais'],
};
const OLD_REASON = 'Feirão encerrado';

/** The reasons that are offered; the last one no longer is. */
export function writeDemoReasons(services: Services, { database, story }: DemoAgency): string[] {
  for (const name of REASONS[story]) lostReasons(services).insert(database, { name, active: true });
  // The retired reason is stored as inactive and left out of the returned list, so the caller gets
  // the active names only.
  if (story === 'homes') lostReasons(services).insert(database, { name: OLD_REASON, active: false });
  return REASONS[story];
}

export function writeDemoRotations(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  if (story !== 'homes') return;
  const write = (key: string, pipeline: string, stage: number | null, users: string[], more: Partial<StoredRotation>): void => {
    const { group, stages } = book.find<DemoPipeline>('pipeline', pipeline);
    // The defaults lose their id and their two pipeline fields, since the stored row names its
    // board through group and stage instead.
    const { db_id: _id, pipeline: _stage, pipeline_group: _group, ...usual } = fillDealRotation();
    // The caller's fields are spread last, so they win over both the defaults and the values set
    // here.
    const rotation = {
      ...usual,
      group: group.db_id,
      stage: stage === null ? null : stages[stage]!.db_id,
      users: users.map((db_id) => ({ db_id, created_at: book.at(-120) })),
      last: '',
      ...more,
    };
    book.keep('rotation', key, dealRotations(services).insert(database, rotation));
  };
  const [bruno, sofia, thiago, leticia] = ['bruno-nakamura', 'sofia-camargo', 'thiago-barreto', 'leticia-prado'];
  write('sales', 'sales', 0, [bruno!, sofia!, thiago!], { description: 'Leads de venda', interest: ['buy'], priority: 1 });
  write('rentals', 'rentals', 0, [leticia!, bruno!], { description: 'Leads de locação', interest: ['rent'], priority: 2 });
  write('high', 'sales', 1, [thiago!], { description: 'Imóveis acima de R$ 3 milhões', interest: ['buy'], initial_value: 3_000_000, priority: 0 });
  write('fair', 'sales', 0, [sofia!, bruno!], { description: 'Feirão da casa própria', media_sources: ['Feirão da casa própria'], active: false, priority: 3 });
  // The next run is worked out from 08:00 on the book's day 0. The time '18:30' stands both in
  // end_time and in the call to nextRun, so change the two together.
  write('idle', 'rentals', 0, [bruno!, leticia!, sofia!], {
    description: 'Locações sem atendimento',
    type: 'redistribution',
    end_time: '18:30',
    next_schedule: nextRun('18:30', new Date(book.at(0, '08:00'))),
  });
}
