/*
 * Registers the list and the form of analyses as screens whose code is imported on first load;
 * only the list has an address.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const analysisScreens: ScreenEntry[] = [
  {
    name: 'analysis-financing',
    address: 'analysis-financing',
    load: () => import('./list/analysis-financing.page').then((m) => m.AnalysisFinancingPage),
  },
  {
    name: 'AnalysisFinancingFormComponent',
    load: () => import('./form/analysis-financing-form.component').then((m) => m.AnalysisFinancingFormComponent),
  },
];
