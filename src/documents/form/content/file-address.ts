import { settings } from '#platform/settings';

/** The full address of a stored file, for use outside the app. */
export const wholeAddress = (url: string | undefined): string => (url && URL.parse(url, settings.filesUrl)?.href) || '';
