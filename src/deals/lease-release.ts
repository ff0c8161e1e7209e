/**
 * The subject of the e-mail that tells a contact that they can rent online. Releases are found in the history by this
 * subject.
 */
export const RELEASE_SUBJECT = '(E-mail automático) Locação liberada!';
/** The subject that agencies which work in English send. */
export const ENGLISH_RELEASE_SUBJECT = '(Automatic e-mail) Your rental is released!';
