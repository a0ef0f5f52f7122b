import { DataEventDispatcher, type IDataEvent } from '../../../foundation/contract/events';
import { UserInteractionDetector } from '../../shell/contract/user-interaction';

/** Whether somebody sits at this window and sees it; a restored tab in the background reads no messages. */
export function watchAttention(): IDataEvent<boolean> {
  const attended = new DataEventDispatcher(false);
  const interaction = UserInteractionDetector.onInteractionTookPlace();
  const update = () => attended.trigger(!!interaction.value && document.visibilityState === 'visible');
  interaction.on(update);
  document.addEventListener('visibilitychange', update);
  return attended;
}
