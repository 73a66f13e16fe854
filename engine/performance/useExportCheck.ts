/*
 * Builds the checked package during render and keeps its refusal and warnings until the manifest
 * or the assets are replaced by new objects.
 */
import { useMemo } from 'react';
import { messageOf } from '../../base/messageOf';
import { withPackageType } from '../../document/package/packageType';
import type { ProjectRecord } from '../../document/projectRecord';
import { buildCheckedPackage, type CheckedPackage } from '../../document/rules/checkedPackage';

type ExportCheck = Pick<CheckedPackage, 'refusal' | 'warnings'>;

/** What an export of the filter as it is now would say. */
export function useExportCheck({
  manifest,
  assets,
}: Pick<ProjectRecord, 'manifest' | 'assets'>): ExportCheck {
  return useMemo(() => {
    try {
      const { refusal, warnings } = buildCheckedPackage(withPackageType(manifest), assets);
      return { refusal, warnings };
    } catch (error) {
      // A build that throws is reported like a refusal, so the component that uses the hook keeps
      // rendering.
      return { refusal: messageOf(error), warnings: [] };
    }
  }, [manifest, assets]);
}
