/*
 * Checks which screen and parameters `revisionTarget` and `restoredTarget` choose for a few sample
 * records.
 */
import type { RevisionRestoreResult } from '../revision';
import { restoredTarget, revisionTarget } from './revision-targets';

/**
 * The smallest valid revision. Tests copy it and replace the field they are about.
 */
const revision = { revision_key: '1', action: 'updated', changed: [], details: {} };

it('opens the right screen for each type of contact, and none for unknown types', () => {
  const nameOf = (kind: 'contact' | 'lead', type: string) => revisionTarget(kind, { ...revision, type })?.name;
  expect([nameOf('lead', 'lead'), nameOf('contact', 'organization'), nameOf('contact', 'other')]).toEqual([
    'PersonDetailsComponent',
    'OrganizationDetailsComponent',
    undefined,
  ]);
});

it('opens calendar items read-only, with their link as a list', () => {
  const details = { item_type: 'visit', links: { type: 'Deal' } };
  // Compares just the listed parameters, because the target also carries the item itself, its
  // contact and its user.
  expect(revisionTarget('calendar', { ...revision, details })?.params).toMatchObject({
    item_type: 3,
    links: [{ type: 'Deal' }],
    read_only: true,
  });
});

it.each<[RevisionRestoreResult, unknown]>([
  [
    { type: 'lead', details: { code: '4' } },
    { name: 'leads-page', params: { code: '4' } },
  ],
  [
    { type: 'lead', details: { message: 'not_change_to_lead', contact_type: 'person', contact_code: '9' } },
    { name: 'contacts-page', params: { show: 'person-9' } },
  ],
  [{ type: 'parameters', details: {} }, undefined],
])('opens the restored record: %o', (result, target) => {
  // In the second row the message outweighs the type: the result says "lead", but the contact's
  // page is expected.
  expect(restoredTarget(result)).toEqual(target);
});
