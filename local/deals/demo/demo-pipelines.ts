/*
 * Writes the pipeline groups, lost reasons and deal rotations of a demo agency, chosen by its
 * story. Groups are built from plans by addPipeline, and the result is kept in the demo book,
 * where the rotations and the demo deals find the group and its stages by key. The groups
 * therefore have to be written before anything that looks them up.
 */
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import type { Services } from '#local/services';
import { userTeams } from '#local/users/teams';
import { lostReasons } from '../pipelines/lost-reasons.ts';
import { dealRotations, type StoredRotation } from '../rotations/rotation-records.ts';
import { nextRun } from '../rotations/rotation-times.ts';
import { addPipeline, type PipelinePlan, PROPOSALS, RENTALS, SALES } from '../pipelines/starting-pipelines.ts';
import { fillDealRotation } from '#deals/deal-rotation';

/**
 * writeDemoPipelines recognizes this plan by reference, not by name. A spread copy in GROUPS would
 * no longer get the team.
 */
const LISTINGS: PipelinePlan = {
  name: 'Captação de imóveis',
  initials: 'CAP',
  type: 'cards',
  stages: ['Indicado', 'Contato com o proprietário', 'Avaliação', 'Fotos e anúncio'],
};

/**
 * The inner keys are the names under which the book keeps the groups, so renaming one breaks the
 * lookups by that name. The crowd takes over the sales plan and replaces just its stages.
 */
const GROUPS: Record<DemoAgency['story'], Record<string, PipelinePlan>> = {
  homes: { sales: SALES, rentals: RENTALS, listings: LISTINGS },
  services: { proposals: PROPOSALS },
  crowd: { sales: { ...SALES, stages: ['Novo contato', 'Atendimento', 'Visita', 'Proposta', 'Fechamento'] } },
};

/**
 * Follows whatever addPipeline returns. Readers of the book rely on its group and on its stages,
 * which they address by index from 0.
 */
export type DemoPipeline = ReturnType<typeof addPipeline>;

/** The agency's pipeline groups. Other areas find them in the `DemoBook` as "sales", "rentals" and so on. */
export function writeDemoPipelines(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  for (const [key, plan] of Object.entries(GROUPS[story])) {
    // Only the sales team looks for new listings.
    const teams = plan === LISTINGS ? userTeams(services).all(database, { name: 'vendas' }) : [];
    const made = addPipeline(
      services,
      database,
      plan,
      teams.map((team) => team.db_id),
    );
    book.keep<DemoPipeline>('pipeline', key, made);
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
  services: [
    'Preço acima do orçamento',
    'Assembleia recusou',
    'Ficou com a administradora atual',
    'Não respondeu mais',
  ],
  crowd: ['Preço acima do orçamento', 'Não respondeu mais'],
};
const OLD_REASON = 'Feirão encerrado';

/** The last reason is inactive. */
export function writeDemoReasons(services: Services, { database, story }: DemoAgency): string[] {
  // The returned names feed the invented lost deals, so the inactive reason below is stored but
  // not returned.
  for (const name of REASONS[story]) lostReasons(services).insert(database, { name, active: true });
  if (story === 'homes') lostReasons(services).insert(database, { name: OLD_REASON, active: false });
  return REASONS[story];
}

/**
 * Needs the groups 'sales' and 'rentals' in the book. Stories other than 'homes' get no rotations.
 */
export function writeDemoRotations(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  if (story !== 'homes') return;
  // Stores one rotation and keeps it in the book under its key. The stage is an index into the
  // group's stages, and null stores a rotation without a stage.
  const write = (
    key: string,
    pipeline: string,
    stage: number | null,
    users: string[],
    more: Partial<StoredRotation>,
  ): void => {
    const { group, stages } = book.find<DemoPipeline>('pipeline', pipeline);
    // Takes the default values without the id and the two pipeline fields, which the stored form
    // expresses as group and stage.
    const { db_id: _id, pipeline: _stage, pipeline_group: _group, ...usual } = fillDealRotation();
    // The order of the spreads matters: defaults first, then the values set here, then the
    // caller's fields, which override both.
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
  write('sales', 'sales', 0, [bruno!, sofia!, thiago!], {
    description: 'Leads de venda',
    interest: ['buy'],
    priority: 1,
  });
  write('rentals', 'rentals', 0, [leticia!, bruno!], {
    description: 'Leads de locação',
    interest: ['rent'],
    priority: 2,
  });
  write('high', 'sales', 1, [thiago!], {
    description: 'Imóveis acima de R$ 3 milhões',
    interest: ['buy'],
    initial_value: 3_000_000,
    priority: 0,
  });
  write('fair', 'sales', 0, [sofia!, bruno!], {
    description: 'Feirão da casa própria',
    media_sources: ['Feirão da casa própria'],
    active: false,
    priority: 3,
  });
  // The redistribution needs a next run, taken from 08:00 on the book's day 0. Its end time and
  // the argument of nextRun must stay equal.
  write('idle', 'rentals', 0, [bruno!, leticia!, sofia!], {
    description: 'Locações sem atendimento',
    type: 'redistribution',
    end_time: '18:30',
    next_schedule: nextRun('18:30', new Date(book.at(0, '08:00'))),
  });
}
