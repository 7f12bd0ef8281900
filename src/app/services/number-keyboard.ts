import { isPlatform } from '@ionic/core/components';

export interface NumberInput {
  readonly type: 'number' | 'tel' | 'text';
  readonly inputmode?: 'decimal';
}

/** The kind of input whose keyboard has the keys for numbers from `min` up. Keyboards with a minus sign are rare. */
export function numberInput(min: number): NumberInput {
  if (min >= 0) return { type: 'text', inputmode: 'decimal' };
  return { type: isPlatform('ios') ? 'number' : 'tel' };
}
