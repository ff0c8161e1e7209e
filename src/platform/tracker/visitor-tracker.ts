/*
 * Puts a stub on `window` that collects commands, adds the script tag, then issues the account,
 * tracking and process commands in that order. Nothing happens unless both the script address and
 * the account are set.
 */
import { settings } from '../settings';

type Command = unknown[];
interface TrackerWindow {
  visitorGlobalObjectAlias?: string;
  vgo?: ((...command: Command) => void) & { q?: Command[]; l?: number };
}

/**
 * Loads the visitor tracker. Commands wait in a queue until its script has loaded.
 */
export function startVisitorTracker(): void {
  if (!settings.trackerScript || !settings.trackerAccount) return;
  const page = window as TrackerWindow;
  page.visitorGlobalObjectAlias = 'vgo';
  const queue: NonNullable<TrackerWindow['vgo']> = (...command) => void (queue.q ??= []).push(command);
  queue.l = Date.now();
  // A `vgo` that the page already has stays and receives the commands below.
  page.vgo ??= queue;
  const script = document.createElement('script');
  script.async = true;
  script.src = settings.trackerScript;
  document.scripts[0]?.before(script);
  page.vgo('setAccount', settings.trackerAccount);
  page.vgo('setTrackByDefault', true);
  page.vgo('process');
}
