import { appInSight } from '#features/phone-shell/contract/in-sight';
import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { UserInteractionDetector } from '#ui/frame/contract/user-interaction';

/** Whether somebody sits at this window and sees it; a restored tab in the background reads no messages. */
export function watchAttention(): IDataEvent<boolean> {
  const attended = new DataEventDispatcher(false);
  const interaction = UserInteractionDetector.onInteractionTookPlace();
  const isSeen = () => document.visibilityState === 'visible' && !!appInSight.value;
  const update = () => attended.trigger(!!interaction.value && isSeen());
  interaction.on(update);
  appInSight.on(update);
  document.addEventListener('visibilitychange', update);
  return attended;
}
