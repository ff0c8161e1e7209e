/*
 * Configures linting in layers, each limited to the files that its patterns match. TypeScript
 * files get the general and house rules, those in `src` also the Angular ones, and the browser
 * tests and application code each get their own banned syntax. The processor for inline templates
 * hands the templates inside components to ESLint as HTML, so the template rules reach them as
 * well as the separate HTML files.
 */
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';
import { house } from './tools/house-rules.ts';

/**
 * Order matters: where two entries set the same rule for a file, the later one wins. Thus
 * `no-console` is an error for TypeScript files until the last entry lifts it for tools,
 * `local/main.ts` and the browser tests. Options of `no-restricted-syntax` aren't merged either,
 * so a further entry for the same files would replace the selectors here instead of adding to
 * them. The first entry has nothing but `ignores`, which makes it apply to the whole
 * configuration.
 */
export default tseslint.config(
  { ignores: ['dist/', '.angular/', '.generated/', '.local/', 'node_modules/', 'test-results/'] },
  {
    files: ['**/*.ts'],
    extends: [...tseslint.configs.recommended, ...tseslint.configs.stylistic],
    plugins: { house },
    rules: {
      'house/imports': 'error',
      'house/circles': 'error',
      'house/neighbors': 'error',
      '@typescript-eslint/consistent-type-definitions': ['error', 'interface'],
      '@typescript-eslint/consistent-type-imports': ['error', { fixStyle: 'inline-type-imports' }],
      '@typescript-eslint/explicit-module-boundary-types': 'error',
      '@typescript-eslint/no-non-null-assertion': 'off',
      '@typescript-eslint/no-empty-function': 'off',
      '@typescript-eslint/no-unused-vars': [
        'error',
        { argsIgnorePattern: '^_', varsIgnorePattern: '^_', ignoreRestSiblings: true },
      ],
      'no-console': ['error', { allow: ['error'] }],
      eqeqeq: 'error',
    },
  },
  {
    files: ['src/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
    rules: {
      // Selectors and outputs carry the names that other screens know them by.
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/no-output-native': 'off',
      '@angular-eslint/no-output-on-prefix': 'off',
      '@angular-eslint/no-output-rename': 'off',
      '@angular-eslint/no-input-rename': 'off',
      '@angular-eslint/component-class-suffix': 'off',
      '@angular-eslint/directive-class-suffix': 'off',
    },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
  {
    files: ['e2e/**/*.ts'],
    ignores: ['e2e/faults.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: "ImportDeclaration[source.value='@playwright/test'] > ImportSpecifier[imported.name='test']",
          message: 'Take the `test` of #e2e/product, #e2e/showcase or #e2e/faults, which sees faults on the way.',
        },
        {
          selector:
            "MemberExpression[property.name='newContext'], MemberExpression[object.name='browser'][property.name='newPage']",
          message: 'Open a second browser with the fixture `elsewhere`, which sees faults on the way.',
        },
      ],
    },
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            ":matches(ForOfStatement, ForStatement, WhileStatement) AwaitExpression > CallExpression[callee.name='firstValueFrom']",
          message: 'Work of several requests must end in its agency: use `runEach`, or `keepAgency` of #core/requests.',
        },
      ],
    },
  },
  { files: ['tools/**', 'local/main.ts', 'e2e/**'], rules: { 'no-console': 'off' } },
);
