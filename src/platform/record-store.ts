import { Injectable } from '@angular/core';
import { Records } from './records';

/** The page's own way to them. */
@Injectable({ providedIn: 'root' })
export class RecordStore extends Records {}
