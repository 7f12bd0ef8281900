/**
 * Whether a reading is well: within its good range, or on which side it has left it. Of a faulty sensor nobody can say, and its
 * reading isn't to be trusted.
 */
export type Verdict = 'good' | 'low' | 'high' | 'faulty';
