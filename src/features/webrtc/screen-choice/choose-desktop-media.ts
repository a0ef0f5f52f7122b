import type { DesktopCapturer, DesktopCapturerSource } from '#foundation/contract/windows';
import type { AppType, LayoutManager } from '#ui/frame/contract/layout';

export interface ScreenChoice {
  readonly sources: readonly DesktopCapturerSource[];
  /** Absent for as long as the user has not decided. */
  readonly chosenId?: string;
}

export const screenChoiceApp: AppType<ScreenChoice> = {
  name: 'ScreenChoice',
  load: () => import('./screen-choice.component').then((file) => file.ScreenChoiceComponent),
};

interface Surroundings {
  readonly capturer: DesktopCapturer;
  readonly layout: Pick<LayoutManager, 'openPopup'>;
  /** Brings the window with the question to the front. */
  showWindow(): Promise<unknown>;
}

/** Lets the user choose what the next capture shows; fails as a browser does when he chooses nothing. */
export async function chooseDesktopMedia({ capturer, layout, showWindow }: Surroundings): Promise<void> {
  const sources = await capturer.getSources({
    types: ['screen', 'window'],
    thumbnailSize: { width: 320, height: 180 },
    fetchWindowIcons: true,
  });
  // Some systems ask the user themselves.
  if (!sources.length) return;
  await showWindow();
  const popup = await layout.openPopup(undefined, screenChoiceApp.name, screenChoiceApp, { sources });
  if (!popup) throw new DOMException('Nowhere to ask', 'NotFoundError');
  await new Promise<void>((resolve) => popup.onClose(resolve));
  const { chosenId } = popup.appSettings();
  if (!chosenId) throw new DOMException('Nothing was chosen', 'AbortError');
  await capturer.chooseSource(chosenId);
}
