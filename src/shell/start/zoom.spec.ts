// @vitest-environment node
import { expect, it } from 'vitest';
import { PageStorageService } from '#foundation/storage/property-store';
import { FakePage, FakeStorage } from '#foundation/storage/testing';
import { ZoomServiceImpl } from './zoom';

function openWindow(device = new FakeStorage()) {
  const drawn: number[] = [];
  const storage = new PageStorageService(true, new FakePage(undefined, device));
  const zoom = new ZoomServiceImpl(storage, { setZoomFactor: (factor) => drawn.push(factor) });
  return { device, drawn, zoom };
}

it('goes in steps up to its ends, and is the same after the next start', () => {
  const { device, drawn, zoom } = openWindow();
  zoom.zoomIncrease();
  zoom.zoomIncrease();
  expect([zoom.zoomFactor.value, drawn.at(-1)]).toEqual([125, 1.25]);
  expect(openWindow(device).drawn).toEqual([1.25]);

  zoom.zoomTo(1000);
  expect([zoom.zoomFactor.value, zoom.canIncrease(), zoom.canDecrease()]).toEqual([200, false, true]);
  zoom.zoomIncrease();
  expect(zoom.zoomFactor.value).toBe(200);
  zoom.zoomReset();
  expect(zoom.zoomFactor.value).toBe(100);
});
