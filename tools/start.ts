/*
 * Builds the client if needed, then starts the local services.
 */
import { buildIfNeeded } from '#tools/build';

await buildIfNeeded();
await import('#local/main');
