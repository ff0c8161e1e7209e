export const templateRefusals = {
  templateNotFound: 'text_template_not_found',
  templateIncomplete: 'text_template_incomplete',
} as const;
