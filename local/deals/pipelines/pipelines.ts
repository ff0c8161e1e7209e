/*
 * Connects the routes for pipeline groups and their stages to the functions that carry them out.
 * What the routes call a pipeline is a stage in the records. Reading routes pass no demands, while
 * those that write all pass `KEEPERS`.
 */
import type { Pipeline, PipelineGroup } from '#deals/pipelines/pipeline';
import type { Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { createGroup, deleteGroup, findGroup, showGroup, updateGroup } from './group-changes.ts';
import { pipelineGroups, pipelineStages, toStage } from './pipeline-records.ts';
import { createStage, deleteStage, findStage, updateStage } from './stage-changes.ts';

/** Users who may delete deals may also edit pipelines. */
const KEEPERS = { area: 'deal', needs: 'read_write_delete' } as const;

export function registerPipelines(services: Services): void {
  const { api } = services;
  const groups = pipelineGroups(services);
  const stages = pipelineStages(services);
  // Passes a function, not a list, so the groups are read at the time of the call and later
  // changes show up.
  fieldDefinitions(services).readPipelineGroups((database) =>
    groups.all(database).map(({ db_id, name }) => ({ db_id: String(db_id), name })),
  );

  // Lists the groups the user may not open as well; `has_permission` in each reply tells them
  // apart.
  api.get('/pipeline-groups', {}, (call) => groups.all(call.database).map((group) => showGroup(services, call, group)));
  api.get('/pipeline-groups/:id', {}, (call) => showGroup(services, call, findGroup(services, call)));
  api.post<{ pipeline_group?: Partial<PipelineGroup> }>('/pipeline-groups', KEEPERS, (call) =>
    createGroup(services, call),
  );
  api.post<{ pipeline_group?: Partial<PipelineGroup> }>('/pipeline-groups/:id', KEEPERS, (call) =>
    updateGroup(services, call),
  );
  api.delete('/pipeline-groups/:id', KEEPERS, (call) => deleteGroup(services, call));

  // Sorting by group first keeps the stages of one group together, each in its own order.
  api.get('/pipelines', {}, ({ database }) => stages.all(database, {}, ['group', 'position']).map(toStage));
  api.get('/pipeline/:id', {}, (call) => toStage(findStage(services, call)));
  api.post<{ pipeline?: Partial<Pipeline> }>('/pipelines', KEEPERS, (call) => createStage(services, call));
  api.post<{ pipeline?: Partial<Pipeline> }>('/pipeline/:id', KEEPERS, (call) => updateStage(services, call));
  api.delete('/pipeline/:id', KEEPERS, (call) => deleteStage(services, call));
}
