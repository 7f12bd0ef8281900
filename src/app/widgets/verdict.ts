/** Whether a reading is well: within its good range, or on which side it has left it. */
export type Verdict = 'good' | 'low' | 'high';
