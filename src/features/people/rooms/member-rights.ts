import type { ChatRoomOccupant } from '#features/chat/contract/rooms';

type Privilege = Pick<ChatRoomOccupant['presence'], 'affiliation' | 'role'>;

export type MemberAction = 'Admin' | 'Moderator' | 'Participant' | 'Visitor' | 'remove' | 'ban';

const rank = ({ affiliation }: Privilege) => (affiliation === 'Owner' ? 2 : affiliation === 'Admin' ? 1 : 0);

/** What somebody may do with another member; nobody touches those above them. */
export function actionsOn(member: Privilege, me: Privilege | undefined): MemberAction[] {
  if (!me || rank(member) > rank(me)) return [];
  const isAdmin = rank(me) > 0;
  if (!isAdmin && me.role !== 'Moderator') return [];
  // Only owners can make ordinary members of administrators again.
  const mayChangeRole = rank(member) === 0 || rank(me) > rank(member);
  const roles = (['Moderator', 'Participant', 'Visitor'] as const).filter(
    (role) => mayChangeRole && role !== member.role && (isAdmin || role !== 'Moderator'),
  );
  const promotes = rank(me) === 2 && rank(member) === 0;
  return [
    ...(promotes ? (['Admin'] as const) : []),
    ...roles,
    'remove',
    ...(isAdmin ? (['ban'] as const) : []),
  ];
}
