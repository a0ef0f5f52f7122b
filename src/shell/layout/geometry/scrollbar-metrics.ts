import { getLogger } from '#foundation/contract/logging';

const log = getLogger('ScrollbarMetrics');

const measured = new Map<'auto' | 'thin', number>();

function measure(kind: 'auto' | 'thin'): number {
  const known = measured.get(kind);
  if (known !== undefined) return known;
  // While the page loads, its styles may be missing.
  if (document.readyState === 'loading') return 0;
  const box = document.createElement('div');
  box.style.cssText = `position:absolute;visibility:hidden;width:100px;height:100px;overflow:scroll;scrollbar-width:${kind}`;
  document.body.append(box);
  const width = box.offsetWidth - box.clientWidth;
  box.remove();
  measured.set(kind, width);
  log.i(`Scrollbar width${kind === 'thin' ? ' thin' : ''}: ${width}`)();
  return width;
}

/** How much room the page's scroll bars take; 0 where they lie over the content. */
export const ScrollbarMetrics = {
  getScrollbarWidth: () => measure('auto'),
  getScrollbarWidthThin: () => measure('thin'),
};
