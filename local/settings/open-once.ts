// Stands in the store now.
export { openOnce } from '#local/store/open-once';
