/**
 * The subject of the e-mail that tells a contact that they can rent online. Releases are found in the history by this
 * subject.
 */
export const RELEASE_SUBJECT = '(E-mail automático) Locação liberada!';
