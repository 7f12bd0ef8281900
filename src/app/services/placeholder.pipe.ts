import { Pipe, type PipeTransform } from '@angular/core';

/** Puts the values in the place of each "#" of a text, in order. */
@Pipe({ name: 'placeholder' })
export class PlaceholderPipe implements PipeTransform {
  transform(text: string, ...values: unknown[]): string {
    return text.replace(/#/g, (sign) => (values.length ? String(values.shift()) : sign));
  }
}
