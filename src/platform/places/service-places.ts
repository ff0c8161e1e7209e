import { settings } from '../settings';
import { type Place, type PlacePrediction, Places } from './places';

export class ServicePlaces extends Places {
  override newSessionToken(): string {
    return crypto.randomUUID();
  }

  override getPredictions(text: string, sessionToken: string): Promise<readonly PlacePrediction[]> {
    return ask(`?${new URLSearchParams({ text, session: sessionToken })}`);
  }

  override getPlace(placeId: string, sessionToken: string): Promise<Place> {
    return ask(`/${encodeURIComponent(placeId)}?${new URLSearchParams({ session: sessionToken })}`);
  }
}

async function ask<T>(question: string): Promise<T> {
  const reply = await fetch(settings.placesUrl + question);
  if (!reply.ok) throw new Error(String(reply.status));
  return (await reply.json()) as T;
}
