import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import type { ManifestPointer } from '../filterManifest';
import { joinPointer } from '../manifest/pointer';

export function blocker(code: string, locator: ExportIssueLocator, message: string): ExportIssue {
  return { severity: 'blocker', code, message, locator };
}

export function warning(code: string, locator: ExportIssueLocator, message: string): ExportIssue {
  return { severity: 'warning', code, message, locator };
}

export function jsonPointer(...segments: readonly (string | number)[]): ManifestPointer {
  return joinPointer('', ...segments);
}

/** One member of an asset's entry. */
export function assetLocator(key: string, ...members: readonly string[]): ExportIssueLocator {
  return { target: 'asset', id: key, pointer: jsonPointer('assets', key, ...members) };
}

/** A value as the manifest writes it; objects as JSON, since their own toString may be anything. */
export function asWritten(value: unknown): string {
  return typeof value === 'object' ? JSON.stringify(value) : String(value ?? '');
}

/** True when a manifest member says nothing: absent, null or an empty text. */
export function isBlank(value: unknown): boolean {
  return value === undefined || value === null || value === '';
}

/** True for a text that names something; an ill-typed reference is no reference. */
export function isName(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
