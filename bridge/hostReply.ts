/**
 * What a request brings back. A failure travels as a value, because the shell would put a text of
 * its own before the message of a thrown error.
 */
export type HostReply = { readonly result: unknown } | { readonly failure: string };

export function openHostReply(reply: HostReply): unknown {
  if ('failure' in reply) throw new Error(reply.failure);
  return reply.result;
}
