import { TestBed } from '@angular/core/testing';
import { fireEvent, screen } from '@testing-library/dom';
import { expect, it } from 'vitest';
import { DialpadComponent } from './dialpad.component';

it.each([
  [true, 200, '0'],
  [true, 1200, '+'],
  [false, 1200, '0'],
])('the 0 of a pad for numbers (%s), held for %i ms, enters "%s"', (withPlus, msecs, expected) => {
  const pad = TestBed.createComponent(DialpadComponent);
  pad.componentRef.setInput('withPlus', withPlus);
  const entered: string[] = [];
  pad.componentInstance.onEntry.subscribe((key) => entered.push(key));
  pad.detectChanges();
  document.body.replaceChildren(pad.nativeElement);
  const zero = screen.getByRole('button', { name: '0' });
  const press = (event: Event, timeStamp: number) =>
    fireEvent(zero, Object.defineProperty(event, 'timeStamp', { value: timeStamp }));
  press(new PointerEvent('pointerdown', { bubbles: true }), 1000);
  press(new MouseEvent('click', { bubbles: true, detail: 1 }), 1000 + msecs);
  expect(entered).toEqual([expected]);
});
