/** Links from outside may have a parameter before the "#". There it would outlast the page, so it is taken away. */
export function takeFromSearch(name: string): string {
  const address = new URL(location.href);
  const value = address.searchParams.get(name);
  if (value === null) return '';
  address.searchParams.delete(name);
  history.replaceState(history.state, '', address);
  return value;
}
