import { settings } from '#platform/settings';

/** An address of the file store as it reads outside the app. */
export const wholeAddress = (url: string | undefined): string => (url && URL.parse(url, settings.filesUrl)?.href) || '';
