import { fill } from '#core/utils/fill';

interface NeighborhoodCity {
  name: string;
  /** The state. */
  administrative_area_level_1: string;
  country: string;
}

/** A neighborhood that the agency works in. */
export interface Neighborhood {
  /** Null until the neighborhood is stored. */
  db_id: number | null;
  name: string;
  active: boolean;
  /** A part of the city; may be empty. */
  zone: string;
  city: NeighborhoodCity;
}

export interface NeighborhoodPage {
  neighborhoods: Neighborhood[];
  /** The number of neighborhoods in all pages. */
  count: number;
  /** The cursor of the next page; empty on the last one. */
  cursor: string;
}

export function fillNeighborhood(neighborhood: Partial<Neighborhood> = {}): Neighborhood {
  const city = fill<NeighborhoodCity>(
    { name: '', administrative_area_level_1: '', country: 'Brasil' },
    neighborhood.city,
  );
  return { ...fill<Neighborhood>({ db_id: null, name: '', active: true, zone: '', city }, neighborhood), city };
}
