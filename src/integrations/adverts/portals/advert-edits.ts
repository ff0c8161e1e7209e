import type { Advert, AdvertedProperty } from '../../advert';
import type { Edit } from '../pending-edits';

export function withoutProperty(planName: string, code: string): Edit<Advert> {
  return (advert) => ({
    ...advert,
    advert_plans: advert.advert_plans.map((plan) =>
      plan.name === planName ? { ...plan, properties: plan.properties.filter((one) => one.code !== code) } : plan,
    ),
  });
}

/**
 * Adds properties to the top of a plan. They are removed from other plans, because a property has only one place on a
 * portal.
 */
export function withProperties(planName: string, added: readonly AdvertedProperty[]): Edit<Advert> {
  const codes = new Set(added.map(({ code }) => code));
  return (advert) => ({
    ...advert,
    advert_plans: advert.advert_plans.map((plan) => {
      const others = plan.properties.filter(({ code }) => !codes.has(code));
      return { ...plan, properties: plan.name === planName ? [...added, ...others] : others };
    }),
  });
}
