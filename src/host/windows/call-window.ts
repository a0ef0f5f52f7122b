import { DataEventDispatcher, type IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { WindowType } from '#foundation/contract/windows';
import type { Window } from './window';

const log = getLogger('CallWindow');

const size = { width: 880, height: 1024 };

/** A window that reports nothing must not stay for ever. */
const leaveFullScreenMsecs = 5000;

/** Brings the Call window forward and hides it again. */
export class CallWindow {
  /** By the user, or by a call. */
  readonly callWindowManuallyOpened = new DataEventDispatcher<boolean>();
  private shouldBeVisible = false;

  constructor(
    private readonly window: () => Window | undefined,
    /** While another program has the keyboard, what is typed there must not come to this window. */
    private readonly hasKeyboard: () => boolean = () => true,
  ) {}

  showCallWindow(manuallyOpened: boolean, reason = ''): void {
    const window = this.window();
    if (!window) return;
    const wasHidden = !window.visible;
    if (wasHidden) {
      this.callWindowManuallyOpened.triggerIfChanged(manuallyOpened);
      log.i(`Call Window opened ${manuallyOpened ? 'manually' : 'automatically'} ${reason}`)();
    }
    this.shouldBeVisible = true;
    if (manuallyOpened || this.hasKeyboard()) {
      window.show();
      window.focus();
    } else window.showInactive();
    // One in sight has the size that the user gave it.
    if (wasHidden && window.maximized) {
      window.nativeWindow.unmaximize();
      window.nativeWindow.setSize(size.width, size.height);
    }
  }

  hideCallWindow(reason = 'No reason given'): void {
    const window = this.window();
    if (!window) return;
    this.shouldBeVisible = false;
    log.i(`Hiding call window: ${reason}. Was fullscreen: ${window.fullscreen}`)();
    if (!window.fullscreen) {
      window.hide();
      return;
    }
    // Hiding it in full screen leaves an empty screen behind on some systems.
    const hide = () => {
      clearTimeout(impatient);
      window.nativeWindow.off('leave-full-screen', hide);
      if (!this.shouldBeVisible) window.hide();
    };
    const impatient = setTimeout(() => {
      log.w('The call window did not report leaving full screen in time')();
      hide();
    }, leaveFullScreenMsecs);
    window.nativeWindow.on('leave-full-screen', hide);
    window.nativeWindow.setFullScreen(false);
  }
}

/** While windows change places, or a call ends, it only looks as if nobody saw the call. */
const settleMsecs = 500;

/** Whoever speaks needs a window to hang up in, also when the last one has just closed; the card over other programs will do. */
export function showCallWithoutWindow(
  inCall: IDataEvent<boolean>,
  allHidden: IDataEvent<boolean>,
  open: IDataEvent<ReadonlyMap<WindowType, boolean>>,
  show: () => void,
): void {
  let timer: NodeJS.Timeout | undefined;
  const changed = () => {
    clearTimeout(timer);
    const isUnseen = inCall.value && allHidden.value && !open.value?.get('Notification');
    if (isUnseen) timer = setTimeout(show, settleMsecs);
  };
  for (const event of [inCall, allHidden, open]) event.on(changed);
}
