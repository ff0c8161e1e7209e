/** The subject of the e-mail that tells a contact that they may rent online. Histories are searched for it. */
export const RELEASE_SUBJECT = '(E-mail automático) Locação liberada!';
