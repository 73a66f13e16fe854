/*
 * Runs an HTTP server on the loopback address that serves the console's interface and pages. Each
 * request goes through answer, which hands it to the route table and turns whatever is thrown into
 * a reply, so the server's callback has one to write either way. Accounts and library are made
 * once per start and shared by all requests.
 */
import { createServer, type IncomingMessage } from 'node:http';
import type { AddressInfo } from 'node:net';
import { accountRoutes } from './accountRoutes';
import { Accounts } from './accounts';
import { FilterLibrary } from './filterLibrary';
import { libraryRoutes } from './libraryRoutes';
import { pageRoutes } from './pageRoutes';
import { dataReply, Refusal, type Reply, refusalReply } from './reply';
import { answerCall, apiPath, type Call, type Route, type Service } from './routing';

export interface ConsoleServiceOptions {
  /** Where accounts and filters are kept. */
  readonly dataFolder: string;
  /** Any free one when left out. */
  readonly port?: number;
}

export interface ConsoleService {
  /** Value for KELVRA_CONSOLE_API. */
  readonly address: string;
  stop(): Promise<void>;
}

/**
 * Tried from top to bottom, so an earlier entry hides a later one that fits the same request.
 */
const routes: readonly Route[] = [
  ...accountRoutes,
  ...libraryRoutes,
  ...pageRoutes,
  ['GET', apiPath('studio/update-check'), reportNoUpdate],
  ['POST', apiPath('studio/ai/(messages|chat)'), refuseAi],
];

/** A console service of our own for development, reachable from this machine only. */
export async function startConsoleService({
  dataFolder,
  port = 0,
}: ConsoleServiceOptions): Promise<ConsoleService> {
  // The port is known only once the server listens. The library therefore gets a function that
  // reads this variable late, not its value at this point.
  let origin = '';
  const service: Service = {
    accounts: new Accounts(dataFolder, printCode),
    library: new FilterLibrary(dataFolder, () => origin),
  };
  const server = createServer(async (request, response) => {
    const { status, headers, body } = await answer(service, request);
    // Refused uploads are not read to their end.
    if (!request.complete) response.setHeader('Connection', 'close');
    // The reply's headers are spread last, so a reply that sets its own `Cache-Control` overrides
    // `no-store`.
    response.writeHead(status, { 'Cache-Control': 'no-store', ...headers }).end(body);
  });
  await new Promise<void>((listening, failed) => {
    // A port in use is reported as an `error` event, not as an exception; passing it to `failed`
    // makes the start reject.
    server.once('error', failed).listen(port, '127.0.0.1', listening);
  });
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return {
    address: `${origin}/api/v1`,
    stop: () =>
      new Promise((stopped) => {
        // Closing alone would wait for connections still in use, so they are cut off right after.
        server.close(() => stopped());
        server.closeAllConnections();
      }),
  };
}

async function answer(service: Service, request: IncomingMessage): Promise<Reply> {
  try {
    // Awaited inside the try: a promise returned as it is would reject past the catch below.
    return await answerCall(routes, service, request);
  } catch (error) {
    if (error instanceof Refusal) return refusalReply(error);
    console.error('[console] a request failed:', error);
    return refusalReply(new Refusal(500, 'INTERNAL', 'The console service failed.'));
  }
}

function printCode(email: string, code: string): void {
  console.log(`[console] No mail is sent from here. Sign-in code for ${email}: ${code}`);
}

/**
 * Whatever version asks is told that it is the latest: `?currentVersion=1.2` gets 1.2 back in both
 * fields.
 */
function reportNoUpdate({ query }: Call): Reply {
  const currentVersion = query.get('currentVersion') ?? '';
  return dataReply({
    updateAvailable: false,
    forceUpdate: false,
    currentVersion,
    latestVersion: currentVersion,
    releaseNotes: '',
  });
}

function refuseAi(): Reply {
  const message =
    'The local console service has no AI model. Start Studio with KELVRA_AI_PROVIDER=gemini and KELVRA_AI_KEY.';
  throw new Refusal(501, 'NO_AI_BACKEND', message);
}
