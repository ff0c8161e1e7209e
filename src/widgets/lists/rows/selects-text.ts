/**
 * Whether the click only ends a text selection in the clicked element. Selections elsewhere don't count: they may be
 * invisible, such as after a double click on a dialog that the first click closed.
 */
export function selectsText({ target }: Event): boolean {
  const selection = getSelection();
  return !!selection?.toString().trim() && selection.containsNode(target as Node, true);
}
