import { app } from 'electron';

export const pageScheme = 'kelvra';
const builtPage = `${pageScheme}://studio`;
const developmentServer = 'http://127.0.0.1:5173';

/** Neither installed nor told to use the built page: the page comes from the development server. */
export function isDevelopmentRun(): boolean {
  return !app.isPackaged && process.env.KELVRA_USE_DIST !== '1';
}

/** Where a window finds the page; a query such as "view=preview" picks what it shows. */
export function pageAddress(query = ''): string {
  const page = isDevelopmentRun() ? `${developmentServer}/` : `${builtPage}/index.html`;
  return query ? `${page}?${new URLSearchParams(query)}` : page;
}

export function isOwnPage(address: string | undefined): boolean {
  return address?.startsWith(`${isDevelopmentRun() ? developmentServer : builtPage}/`) ?? false;
}
