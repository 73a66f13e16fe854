/**
 * A browser knows no schemes of a program's own, so `scheme://host/…` is served to it as
 * `http://host.scheme.localhost/…`. Other addresses stay as they are.
 */
export function toBrowserAddress(address: string): string {
  const own = /^(?!https?:)([a-z][a-z0-9+-]*):\/\/([^/?#]+)(.*)$/.exec(address);
  return own ? `http://${own[2]}.${own[1]}.localhost${own[3]}` : address;
}

export function toProgramAddress(address: string): string {
  const served = /^http:\/\/([^./]+)\.([^./]+)\.localhost(?=$|[/?#])(.*)$/.exec(address);
  return served ? `${served[2]}://${served[1]}${served[3]}` : address;
}
