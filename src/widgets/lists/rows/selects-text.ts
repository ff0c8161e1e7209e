/**
 * Whether the click that comes now only ends a selection of text there. What is selected elsewhere doesn't count: it
 * may be out of sight, as after a double click on a dialog that was gone by the second one, and then stays for good.
 */
export function selectsText({ target }: Event): boolean {
  const selection = getSelection();
  return !!selection?.toString().trim() && selection.containsNode(target as Node, true);
}
