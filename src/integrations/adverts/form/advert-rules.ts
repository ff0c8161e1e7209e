/*
 * Holds the rules of the advert form as functions without state. `draftOf` takes the editable part
 * out of an advert, and `withDraft` puts it back. `withEdits` combines the two to carry a user's
 * edits over to a newer advert, matching plans and fields by name. The remaining functions find
 * mistakes, either one at a time for the whole form or directly at a field.
 */
import { applyEach, required, type SchemaPathTree, validate } from '@angular/forms/signals';
import { isEmail } from '#core/validation/validation-rules';
import { editedOver } from '#core/utils/edited-over';
import type { AdvertField } from '#settings/media-source';
import { type Advert, type AdvertFilter, BY_CLIENT_CODE, CLIENT_CODE, fillAdvertPlan } from '../../advert';

const EMAIL = 'Email';
/** This portal identifies the agency by its e-mail address. */
export const BY_EMAIL = 'Olho Mágico';

/** The fields of an advert that the form edits. Placed properties aren't included, because there may be thousands. */
export interface AdvertDraft {
  portal: string | null;
  description: string;
  unlimited_plan: boolean;
  filter: AdvertFilter;
  /**
   * `placed` is the number of properties on the plan, kept as the lower limit for its quantity.
   */
  plans: { name: string; quantity: number | null; placed: number }[];
  fields: AdvertField[];
}

export function draftOf({ name, description, unlimited_plan, settings, advert_plans }: Advert): AdvertDraft {
  return {
    portal: name || null,
    description,
    unlimited_plan,
    filter: settings.filters.status,
    plans: advert_plans.map(({ name, quantity, properties }) => ({ name, quantity, placed: properties.length })),
    fields: settings.fields,
  };
}

/**
 * The draft's portal isn't applied, since the advert already carries its name. Saving makes a
 * deleted advert active, and an emptied quantity becomes 0.
 */
export function withDraft(advert: Advert, { description, unlimited_plan, filter, plans, fields }: AdvertDraft): Advert {
  return {
    ...advert,
    status: 'active',
    description,
    unlimited_plan,
    settings: { ...advert.settings, filters: { status: filter }, fields },
    advert_plans: advert.advert_plans.map((plan) => ({
      ...plan,
      quantity: plans.find(({ name }) => name === plan.name)?.quantity ?? 0,
    })),
  };
}

/** Applies the edits to the latest advert. `before` is the advert with which the form was opened. */
export function withEdits(draft: AdvertDraft, before: Advert, now: Advert): Advert {
  const [old, latest] = [draftOf(before), draftOf(now)];
  // Lists are merged by name afterwards, replacing the result for whole lists. Otherwise an edit
  // to one plan could discard someone else's change to another.
  return withDraft(now, {
    ...editedOver(draft, old, latest),
    plans: editedByName(draft.plans, old.plans, latest.plans),
    fields: editedByName(draft.fields, old.fields, latest.fields),
  });
}

/**
 * The latest list decides which entries exist and in which order. If a plan was 5, the user typed
 * 9 and the latest is still 5, it becomes 9; an untouched plan that is now 7 stays 7.
 */
function editedByName<T extends { name: string }>(edited: readonly T[], before: readonly T[], now: readonly T[]): T[] {
  return now.map((latest) => {
    const [one, old] = [edited, before].map((list) => list.find(({ name }) => name === latest.name));
    // An entry missing from the draft or its base can't have been edited, so the latest one is
    // taken.
    return one && old ? editedOver(one, old, latest) : latest;
  });
}

/** Adds the plans and fields that the portal has introduced since. Existing ones keep their values. */
export function withPortalFields(advert: Advert, offered: readonly AdvertField[]): Advert {
  // The portal offers plans and other fields in one list, separated by type. A name that the
  // advert has already is skipped, even if the offered value differs.
  const added = (own: readonly AdvertField[], plans: boolean): AdvertField[] =>
    offered.filter((field) => (field.type === 'plan') === plans && !own.some(({ name }) => name === field.name));
  const { advert_plans, settings } = advert;
  return {
    ...advert,
    advert_plans: [...advert_plans, ...added(advert_plans, true).map(fillAdvertPlan)].sort(
      (a, b) => a.position - b.position,
    ),
    settings: { ...settings, fields: [...settings.fields, ...added(settings.fields, false)] },
  };
}

/**
 * A missing field and the value null both give an empty text, while 0 gives "0".
 */
const textOf = (fields: readonly AdvertField[], name: string): string =>
  String(fields.find((field) => field.name === name)?.value ?? '').trim();

export const clientCodeOf = ({ settings }: Advert): string => textOf(settings.fields, CLIENT_CODE);

/** The portal must be notified of a new client code, or it would continue to send leads to the old one. */
export function announcesClientCode(advert: Advert, oldClientCode: string | undefined): boolean {
  // An empty code is never announced. With the old code "1", "2" is announced and "1" isn't.
  return BY_CLIENT_CODE.includes(advert.name) && !!clientCodeOf(advert) && clientCodeOf(advert) !== oldClientCode;
}

/** The translation key of the first mistake in the form. */
export function advertFault(
  { portal, fields, plans, unlimited_plan }: AdvertDraft,
  fieldsPass: boolean,
): string | undefined {
  // The order matters: the specific messages come before the general one for `fieldsPass`, which
  // would otherwise hide them.
  if (!portal) return 'advert_add_media_source';
  if (fields.some(({ name, required }) => name === CLIENT_CODE && required) && !textOf(fields, CLIENT_CODE))
    return 'advert_insert_client_code';
  if (portal === BY_EMAIL && !isEmail(textOf(fields, EMAIL))) return 'email_invalid';
  if (!fieldsPass) return 'advert_insert_values';
  // One plan with places is enough, and a portal without plans passes. Both null and 0 count as no
  // places.
  if (!unlimited_plan && plans.length && !plans.some(({ quantity }) => quantity)) return 'advert_plan_without_places';
  return undefined;
}

export function advertRules(draft: SchemaPathTree<AdvertDraft>): void {
  required(draft.portal);
  applyEach(draft.fields, (field) => {
    // A boolean is exempt, so that "no" is a valid answer to a required field.
    required(field.value, { when: ({ valueOf }) => valueOf(field.required) && valueOf(field.type) !== 'boolean' });
    validate(field.value, ({ value, valueOf }) => {
      const text = String(value() ?? '');
      // `required` accepts a value of spaces only, so it is refused here. An optional field may
      // contain them.
      if (text && !text.trim() && valueOf(field.required)) return { kind: 'required' };
      return text && valueOf(field.name) === EMAIL && !isEmail(text.trim()) ? { kind: 'email' } : undefined;
    });
  });
  // With 5 properties placed, a quantity of 4 fails and 5 passes. An empty quantity counts as 0,
  // and an unlimited plan lifts the limit.
  applyEach(draft.plans, (plan) =>
    validate(plan.quantity, ({ value, valueOf }) =>
      !valueOf(draft.unlimited_plan) && (value() ?? 0) < valueOf(plan.placed)
        ? { kind: 'places', message: 'advert_plan_too_small' }
        : undefined,
    ),
  );
}
