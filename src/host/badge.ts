import { type NativeImage, nativeImage } from 'electron';
import type { IDataEvent } from '#foundation/contract/events';
import { getLogger } from '#foundation/contract/logging';
import type { TranslationImpl } from './texts';
import type { WindowList } from './windows/window-list';

const log = getLogger('Badge');

/** Systems animate each change. */
const pauseMsecs = 1000;

export interface BadgeSurroundings {
  readonly list: WindowList;
  readonly texts: Pick<TranslationImpl, 'getText'>;
  readonly setAppBadge: (count: number) => void;
  readonly platform?: string;
}

/** Shows how much waits for the user: on Windows over the main windows' buttons in the task bar, else on the app. */
export function showBadge(count: IDataEvent<number>, around: BadgeSurroundings): void {
  const { list, texts, setAppBadge, platform = process.platform } = around;
  if (platform !== 'win32') {
    count.rateLimited(pauseMsecs, (value) => setAppBadge(value));
    return;
  }
  const update = async () => {
    const shown = count.value ?? 0;
    try {
      const picture = shown ? await draw(list, shown > 99 ? '99+' : `${shown}`) : null;
      if (shown !== (count.value ?? 0)) return; // a newer count is on its way
      for (const { nativeWindow } of list.all('Tq')) {
        nativeWindow.setOverlayIcon(picture, shown ? texts.getText('badge', shown) : '');
      }
    } catch (error) {
      log.reason('Badge', error, { logErrorAsWarn: true })();
    }
  };
  count.rateLimited(pauseMsecs, update);
  list.onWindowListChanged.on(() => void (count.value && update()));
}

/** Only pages can draw letters, and the Api window's is always there. */
async function draw(list: WindowList, text: string): Promise<NativeImage> {
  const page = list.get('Api')?.nativeWindow.webContents;
  if (!page) throw new Error('There is no page to draw on');
  const url = await page.executeJavaScript(`(${drawInPage})(${JSON.stringify(text)})`);
  return nativeImage.createFromDataURL(url);
}

function drawInPage(text: string): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: 32, height: 32 });
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#d9363e';
  context.arc(16, 16, 16, 0, 2 * Math.PI);
  context.fill();
  context.fillStyle = 'white';
  context.font = `bold ${[24, 20, 15][text.length - 1]}px sans-serif`;
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.fillText(text, 16, 17);
  return canvas.toDataURL();
}
