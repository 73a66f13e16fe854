import Bonjour from 'bonjour-service';
import { messageOf } from '../../base/messageOf';
import { pickLanAddress } from './lanAddress';

type Publisher = InstanceType<typeof Bonjour>;

const networkWatchMs = 5000;
const sameErrorSilenceMs = 30_000;
/** What a DNS label holds. */
const longestNameBytes = 63;

/**
 * Tells phones on the local network where the editor is. They can also connect to the fixed port by
 * themselves, so no failure in here stops anything else.
 */
export class Advertisement {
  private bonjour: Publisher | undefined;
  private projectName: string | undefined;
  private address: string | undefined;
  private port: number | undefined;
  private networkWatch: NodeJS.Timeout | undefined;
  private lastErrorKey: string | undefined;
  private lastErrorAt = 0;

  constructor(private readonly serviceName: string) {}

  /** Publishes from now on whatever project has a name. */
  open(port: number): void {
    this.port = port;
    this.publish();
    this.networkWatch = setInterval(() => this.followNetwork(), networkWatchMs).unref();
  }

  close(): void {
    clearInterval(this.networkWatch);
    this.withdraw();
    this.port = undefined;
  }

  setProjectName(name: string | undefined): void {
    this.projectName = name;
    if (this.port === undefined) return;
    const wasPublished = this.withdraw();
    if (name !== undefined) {
      this.publish();
      console.log(`[LivePreview] Bonjour republished with project: ${name}`);
    } else if (wasPublished) {
      console.log('[LivePreview] Bonjour unpublished (no project)');
    }
  }

  /** The same failure comes with every query of a network that is down: it is logged now and then. */
  readonly handleBonjourError = (error: unknown): void => {
    const code = (error as NodeJS.ErrnoException | null)?.code ?? 'UNKNOWN';
    const message = messageOf(error);
    const key = `${code}:${message}`;
    const now = Date.now();
    if (key === this.lastErrorKey && now - this.lastErrorAt < sameErrorSilenceMs) return;
    this.lastErrorKey = key;
    this.lastErrorAt = now;
    console.warn(
      `[LivePreview] Bonjour unavailable (${code}); discovery will retry when the network is reachable:`,
      message,
    );
  };

  private followNetwork(): void {
    const address = pickLanAddress();
    if (!this.projectName || address === undefined || address === this.address) return;
    console.log(
      `[LivePreview] LAN address changed ${this.address ?? 'none'} → ${address}; re-publishing Bonjour`,
    );
    this.withdraw();
    this.publish();
  }

  private publish(): void {
    const { projectName, port } = this;
    if (!projectName || port === undefined) {
      console.log('[LivePreview] Not publishing Bonjour - no project loaded');
      return;
    }
    try {
      this.bonjour = this.newPublisher();
      const name = shortened(`${this.serviceName} - ${projectName}`);
      this.address = pickLanAddress();
      const txt = { ...(this.address && { address: this.address }), port: String(port) };
      // A probe could take our own withdrawal of the same name for another computer's service.
      this.bonjour.publish({
        name,
        type: 'kelvra-preview',
        protocol: 'tcp',
        port,
        txt,
        probe: false,
      });
      if (this.address) {
        console.log(
          `[LivePreview] TXT advertises address=${this.address}:${port} (A record stays the hostname, which iOS requires)`,
        );
      }
      console.log(`[LivePreview] Bonjour service published: ${name} on port ${port}`);
      console.log('[LivePreview] Service type: _kelvra-preview._tcp.');
    } catch (error) {
      console.error('[LivePreview] Failed to start Bonjour:', error);
    }
  }

  /** A new one each time: its socket belongs to the network as it was. */
  private newPublisher(): Publisher {
    const bonjour = new Bonjour(undefined, this.handleBonjourError);
    // Without a listener, an error of the socket would end the program.
    const { server } = bonjour as unknown as { server?: { mdns?: NodeJS.EventEmitter } };
    server?.mdns?.on('error', this.handleBonjourError).on('warning', this.handleBonjourError);
    return bonjour;
  }

  private withdraw(): boolean {
    const { bonjour } = this;
    this.bonjour = undefined;
    try {
      bonjour?.unpublishAll(() => bonjour.destroy());
    } catch (error) {
      this.handleBonjourError(error);
    }
    return bonjour !== undefined;
  }
}

function shortened(name: string): string {
  let short = '';
  let length = 0;
  for (const character of name) {
    length += Buffer.byteLength(character);
    if (length > longestNameBytes) break;
    short += character;
  }
  return short.trimEnd();
}
