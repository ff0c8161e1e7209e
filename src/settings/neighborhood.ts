import { fill } from '#core/utils/fill';

interface NeighborhoodCity {
  name: string;
  /** The state. */
  administrative_area_level_1: string;
  country: string;
}

/** A neighborhood that the agency works in. */
export interface Neighborhood {
  /** Null until the server knows the neighborhood. */
  db_id: number | null;
  name: string;
  active: boolean;
  /** A part of the city; may be empty. */
  zone: string;
  city: NeighborhoodCity;
}

export interface NeighborhoodPage {
  neighborhoods: Neighborhood[];
  /** How many there are in all. */
  count: number;
  /** Where the list goes on; empty at its end. */
  cursor: string;
}

export function fillNeighborhood(neighborhood: Partial<Neighborhood> = {}): Neighborhood {
  const city = fill<NeighborhoodCity>(
    { name: '', administrative_area_level_1: '', country: 'Brasil' },
    neighborhood.city,
  );
  return { ...fill<Neighborhood>({ db_id: null, name: '', active: true, zone: '', city }, neighborhood), city };
}
