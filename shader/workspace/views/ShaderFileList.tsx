/*
 * Lists the shader files as buttons and marks the selected one, which is scrolled into view. The
 * component holds no selection of its own: a click passes the asset id up, and the mark moves when
 * selectedId comes back changed. Without onOpenWizard there is no button for a new shader.
 */
import { Plus } from 'lucide-react';
import { Button } from '../../../ui/controls/Button';
import { icon } from '../../../ui/icons/icon';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { SHADER_PLACEMENTS } from '../../draft/placements';
import type { ShaderFileEntry } from '../listShaderFiles';
import styles from './ShaderFileList.module.css';

interface ShaderFileListProps {
  readonly files: readonly ShaderFileEntry[];
  readonly selectedId: string;
  readonly onSelect: (assetId: string) => void;
  readonly onOpenWizard?: () => void;
}

const PlusIcon = icon(Plus, 14);
/**
 * Kept outside the component so that the ref is the same function at every drawing. An inline one
 * would be called again each time and pull the list back to the selected row. React passes null
 * when the row lets go of it.
 */
const reveal = (row: HTMLElement | null) => row?.scrollIntoView({ block: 'nearest' });

export function ShaderFileList(props: ShaderFileListProps) {
  const { files, selectedId, onSelect, onOpenWizard } = props;
  return (
    <nav aria-label="Shaders here" className={styles.column}>
      <SectionLabel>Shaders here</SectionLabel>
      <ul className={styles.list}>
        {files.map(({ asset, attach, orphan }) => (
          <li key={asset.id}>
            <button
              ref={asset.id === selectedId ? reveal : undefined}
              type="button"
              aria-current={asset.id === selectedId || undefined}
              className={styles.file}
              onClick={() => onSelect(asset.id)}
            >
              <span className={styles.name}>{asset.name}</span>
              <span className={styles.place}>
                {orphan ? 'not referenced' : SHADER_PLACEMENTS[attach].placeShort}
              </span>
            </button>
          </li>
        ))}
      </ul>
      {onOpenWizard && (
        <Button icon={<PlusIcon />} onClick={onOpenWizard}>
          New shader
        </Button>
      )}
    </nav>
  );
}
