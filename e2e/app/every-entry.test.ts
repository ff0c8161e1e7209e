/*
 * Defines the shared menu tests for this file's screen size.
 */
import { walkEveryEntry } from './every-entry.ts';

walkEveryEntry();
