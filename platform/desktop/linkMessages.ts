import type { EnginePageSettings } from '../engine/pageSettings';

/** What travels on the socket between a window's page and the host. */
export type PageMessage =
  | {
      readonly kind: 'invoke';
      readonly id: number;
      readonly channel: string;
      readonly args: unknown[];
    }
  | { readonly kind: 'send'; readonly channel: string; readonly args: unknown[] }
  | { readonly kind: 'active'; readonly place: PagePlace }
  | { readonly kind: 'menu'; readonly item: number }
  | { readonly kind: 'shown'; readonly id: number }
  | { readonly kind: 'answer'; readonly id: number; readonly answer: DialogAnswer }
  | { readonly kind: 'list'; readonly folder: string; readonly create: boolean };

export type HostMessage =
  | { readonly kind: 'reply'; readonly id: number; readonly result: unknown }
  | { readonly kind: 'refusal'; readonly id: number; readonly message: string }
  | { readonly kind: 'event'; readonly channel: string; readonly args: unknown[] }
  | { readonly kind: 'listing'; readonly listing: FolderListing }
  | { readonly kind: 'menu'; readonly menus: readonly MenuColumn[] }
  | { readonly kind: 'dialog'; readonly id: number; readonly dialog: DialogRequest };

/** Where the page lies on the screen. */
export interface PagePlace {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly scaleFactor: number;
}

export interface MenuColumn {
  readonly label: string;
  readonly items: readonly MenuRow[];
}

export type MenuRow =
  | 'separator'
  | {
      readonly item: number;
      readonly label: string;
      readonly accelerator?: string;
      readonly enabled: boolean;
    };

export type DialogRequest =
  | {
      readonly type: 'message';
      readonly title: string;
      readonly message: string;
      readonly detail: string;
      readonly buttons: readonly string[];
      readonly defaultId: number;
      readonly cancelId: number;
    }
  | {
      readonly type: 'open' | 'save';
      readonly title: string;
      readonly button: string;
      /** Folder, and for saving also the proposed file name. */
      readonly folder: string;
      readonly name: string;
      readonly directories: boolean;
      readonly several: boolean;
      /** Lower-case endings without the dot; empty for all files. */
      readonly extensions: readonly string[];
    };

/** A button's index, or the chosen paths (none when cancelled). */
export type DialogAnswer = number | readonly string[];

export interface FolderListing {
  readonly folder: string;
  readonly parent: string;
  readonly entries: readonly { readonly name: string; readonly isFolder: boolean }[];
}

/** Handed to the script that runs before the page's own code. */
export interface LinkSettings {
  readonly socket: string;
  readonly platform: NodeJS.Platform;
  readonly engine: EnginePageSettings;
}
