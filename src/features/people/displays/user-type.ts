import type { VcardPersonUserType } from '#api/messages/presence';

/** The server says it among the style classes. */
export function getUserTypeFromEntityDisplay({
  cssClass = '',
}: {
  readonly cssClass?: string;
}): VcardPersonUserType | undefined {
  if (cssClass.includes('utNU')) return 'NoUser';
  if (cssClass.includes('utUU')) return 'UnpersonalizedUser';
  if (cssClass.includes('utU')) return 'User';
  return cssClass.includes('utB') ? 'BannedUser' : undefined;
}
