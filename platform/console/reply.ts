/**
 * Builds the console's HTTP answers as plain values that touch no socket. JSON answers share one
 * envelope, whose `success` tells the reader whether to look at `data` or at `error`. A handler
 * that won't serve a call throws a Refusal, and refusalReply turns it into such an envelope under
 * the refusal's own status.
 */
export interface Reply {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: string | Uint8Array;
}

/** A refusal that the caller reads in the reply's envelope. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

export function dataReply(data: unknown, status = 200): Reply {
  return jsonReply(status, { success: true, data });
}

export function refusalReply({ status, code, message }: Refusal): Reply {
  return jsonReply(status, { success: false, error: { code, message } });
}

export function pageReply(body: string, status = 200): Reply {
  const headers = {
    'Content-Type': 'text/html; charset=utf-8',
    'Content-Security-Policy': "default-src 'none'; style-src 'unsafe-inline'",
    'Referrer-Policy': 'no-referrer',
    'X-Frame-Options': 'DENY',
  };
  return { status, headers, body };
}

/**
 * Status 303 makes the browser fetch the address with GET, even when it answers a POST.
 */
export function redirectReply(address: string): Reply {
  return {
    status: 303,
    headers: { Location: address, 'Referrer-Policy': 'no-referrer' },
    body: '',
  };
}

function jsonReply(status: number, envelope: object): Reply {
  const headers = { 'Content-Type': 'application/json' };
  return { status, headers, body: JSON.stringify(envelope) };
}
