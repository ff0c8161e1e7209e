import { allAppointmentKinds, appointmentKinds } from '#calendar/appointment-kinds';
import texts from '../../.generated/i18n/en.json';
import { planKey } from './actions/activities.service';
import { timelineFilters } from './timeline-item';

/** The keys that are built from the kind in ways that `npm run lint` doesn't follow. */
it.each(allAppointmentKinds())('has all texts of the kind "%s"', (kind) => {
  const logged = kind === 'visit' ? [] : ['created', 'updated', 'deleted'].map((done) => `${kind}_item_${done}`);
  const keys = [
    appointmentKinds[kind].filter,
    ...timelineFilters.filter(({ type }) => type === kind).map(({ name }) => name),
    planKey(kind),
    `calendar_title_${kind}`,
    `${kind}_complete_error`,
    `${kind}_cancel_error`,
    ...logged,
  ];
  expect(keys.filter((key) => !Object.hasOwn(texts, key))).toEqual([]);
});
