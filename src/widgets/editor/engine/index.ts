export { Commands } from './commands';
export { TextEngine } from './text-engine';
