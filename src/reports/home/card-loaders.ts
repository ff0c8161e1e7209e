/*
 * Maps each card name to a function that imports the card's module and resolves with its component
 * class. CardPlaceComponent calls it as the loader of a resource. Since the imports stand inside
 * functions, loading this map fetches no card, and the Record type makes the compiler report a
 * card name without a loader.
 */
import type { Type } from '@angular/core';
import type { CardName } from './dashboard-items';

/** Each card's code is loaded when its place first scrolls into view. */
export const cardLoaders: Record<CardName, () => Promise<Type<unknown>>> = {
  // The paths must stay literal strings, because the bundler finds the separate chunks by them.
  billing: () => import('./cards/billing-card.component').then((m) => m.BillingCardComponent),
  schedule: () => import('./cards/schedule-card.component').then((m) => m.ScheduleCardComponent),
  sales_pipeline: () => import('./cards/sales-pipeline-card.component').then((m) => m.SalesPipelineCardComponent),
  x_ray: () => import('./cards/x-ray-card.component').then((m) => m.XRayCardComponent),
  ranking: () => import('./cards/ranking-card.component').then((m) => m.RankingCardComponent),
  radar: () => import('./cards/radar-card.component').then((m) => m.RadarCardComponent),
  news: () => import('./cards/news-card.component').then((m) => m.NewsCardComponent),
  done_deal: () => import('./cards/done-deals-card.component').then((m) => m.DoneDealsCardComponent),
  birthdays: () => import('./cards/birthdays-card.component').then((m) => m.BirthdaysCardComponent),
  team: () => import('./cards/team-card.component').then((m) => m.TeamCardComponent),
  media_source: () => import('./cards/media-source-card.component').then((m) => m.MediaSourceCardComponent),
  properties: () => import('./cards/properties-chart-card.component').then((m) => m.PropertiesChartCardComponent),
  listing_properties: () =>
    import('./cards/listing-properties-card.component').then((m) => m.ListingPropertiesCardComponent),
  site: () => import('./cards/site-card.component').then((m) => m.SiteCardComponent),
  // The key has to equal the name in the dashboard item, which can differ from the file and class
  // names, as here.
  trainova: () => import('./cards/training-access-card.component').then((m) => m.TrainingAccessCardComponent),
  'kavori-news': () => import('./cards/kavori-news-card.component').then((m) => m.KavoriNewsCardComponent),
};
