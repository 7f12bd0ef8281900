import type { Answer, Request } from './request';
import {
  EOT,
  makeEnquiry,
  makeSelect,
  makeSelectBytesdata,
  makeSelectStringdata,
  parseMessage,
  SOH,
  WRONG_CODE,
} from './swm-bus';
import type { WireFormat } from './wire-format';

/** The longest beginning of a frame that is kept for its rest to arrive. */
const MAX_FRAME_LENGTH = 512;

/** The device bus: one code per frame. */
export function deviceBus(appAddress: number): WireFormat {
  return { capacity: 1, encode: ([request]) => encode(request!, appAddress), decoder: () => frameReader() };
}

function encode({ code, write }: Request, appAddress: number): Uint8Array {
  if (!write) return makeEnquiry(code, appAddress);
  // A frame needs at least one digit of data, also for an empty text.
  if (write.stringData !== undefined) return makeSelectStringdata(code, write.stringData || '\0', appAddress);
  if (write.bytesData) return makeSelectBytesdata(code, write.bytesData, appAddress);
  return makeSelect(code, write.data!, appAddress);
}

/** Cuts frames out of the chunks, in which they may begin and end anywhere. */
function frameReader(): (chunk: Uint8Array) => Answer[] {
  let begun = new Uint8Array();
  return (chunk) => {
    const bytes = new Uint8Array([...begun, ...chunk]);
    const answers: Answer[] = [];
    let start = -1;
    bytes.forEach((byte, position) => {
      if (byte === SOH) start = position;
      if (byte !== EOT || start < 0) return;
      answers.push(...answersOf(bytes.subarray(start, position + 1)));
      start = -1;
    });
    begun = start < 0 || bytes.length - start > MAX_FRAME_LENGTH ? new Uint8Array() : bytes.slice(start);
    return answers;
  };
}

function answersOf(frame: Uint8Array): Answer[] {
  const reply = parseMessage(frame);
  switch (reply.kind) {
    case 'data':
      return [{ kind: 'value', pair: reply.pair }];
    case 'ack':
      return [{ kind: 'taken' }];
    case 'nak':
      return [{ kind: reply.error === WRONG_CODE ? 'refused' : 'damaged' }];
    case 'damaged':
      return [];
  }
}
