/*
 * Describes deals to the report builder and turns each stored deal into a row. `rows` asks for the
 * deals within the reader's rights and on open boards, then joins each one with its contact,
 * board, stage and user through one `DealView`. Rows hold more keys than there are columns,
 * because filters such as `final_date` and `pipeline_group` work on values that aren't shown.
 */
import { wordsOf } from '#core/markup/words-of';
import { onOpenBoards } from '#local/deals/deal-access';
import { dealRecords } from '#local/deals/deal-records';
import { onlyOwn } from '#local/deals/deal-rights';
import { DealView } from '#local/deals/deal-view';
import { emailsOf, phonesOf, sourceOf } from '#local/contacts/contact-records';
import { fields, groupedBy, onAmount, onDate, onValue, onWord, type ReportSource } from './report-source.ts';

const combined = { graphic_combined: true };

/**
 * The filter `final_date` and the column `date_close` hold the same day under two names, and
 * `conversion` repeats `status` so that it can be a column and a group of its own. Renaming a key
 * here means renaming it in `rows` too.
 */
export const dealSource: ReportSource = {
  source: 'deal',
  area: 'deal',
  fields: fields(
    {
      currency: 'value commission',
      date_at_time: 'created_at updated_at',
      date: 'date_close',
      int: 'days_in_stage',
      string: '!status !interest !conversion',
    },
    'code title deal_pipeline_group_name deal_stage status interest value commission contact_name contact_phone contact_email media_source user created_at updated_at date_close lost_reason days_in_stage conversion description',
  ),
  filters: [
    onDate('created_at'),
    onDate('updated_at'),
    onDate('final_date'),
    onValue('pipeline_group', []),
    onValue('status', ['in progress', 'win', 'lost']),
    onValue('interest', ['buy', 'rent', 'vacation_rental']),
    onAmount('value'),
    onWord('title'),
    onWord('media_source'),
  ],
  groups: [
    groupedBy('deal_stage', combined),
    groupedBy('status', combined),
    groupedBy('user', combined),
    groupedBy('interest', combined),
    groupedBy('media_source', combined),
    groupedBy('lost_reason'),
    groupedBy('deal_pipeline_group_name', combined),
    groupedBy('conversion', { graphic_pizza: false, graphic_line: false }),
  ],
  measures: [{ name: 'value', value_type: 'currency', how: 'sum' }],
  rows(services, reader) {
    const view = new DealView(services, reader);
    return dealRecords(services)
      .all(reader.database, onlyOwn(reader), [], { either: onOpenBoards(services, reader) })
      .map((deal) => {
        // The contact, the board or the user may not be found. Their cells are then empty and the
        // deal still counts.
        const contact = view.contact(deal.contact_id);
        const group = view.group(deal.group);
        const stages = view.stages(deal.group);
        // The place starts at 0, so a deal in the second of three stages gets 1. A stage that is
        // no longer on the board gives -1, which leaves the name empty.
        const stage = stages.findIndex((one) => one.db_id === deal.stage);
        // Days in the stage are given just for deals in progress; won and lost ones get null.
        return {
          id: deal.db_id,
          code: `${group?.description_key ?? ''}-${deal.number}`,
          title: deal.title,
          description: wordsOf(deal.description),
          deal_pipeline_group_name: group?.name ?? '',
          pipeline_group: String(deal.group),
          pipeline_type: group?.pipeline_type ?? '',
          pipeline: String(deal.stage),
          deal_stage: stages[stage]?.name ?? '',
          deal_stage_place: stage,
          status: deal.status,
          conversion: deal.status,
          interest: deal.interest,
          value: deal.value,
          commission: deal.commission,
          contact_name: contact?.name ?? '',
          contact_phone: contact ? phonesOf(contact).map((phone) => phone.number) : '',
          contact_email: contact ? emailsOf(contact) : '',
          media_source: contact ? sourceOf(contact) : '',
          user: view.user(deal.user)?.name ?? '',
          user_id: deal.user,
          created_at: deal.created_at,
          updated_at: deal.updated_at,
          date_close: deal.date_close,
          final_date: deal.date_close,
          lost_reason: deal.lost_reason,
          days_in_stage: deal.status === 'in progress' ? view.daysInStage(deal) : null,
        };
      });
  },
};
