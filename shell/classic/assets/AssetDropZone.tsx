import { type DragEvent, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { isAcceptedFile } from '../../../import/drop/acceptedFiles';
import { importPngFolder } from '../../../import/drop/importPngFolder';
import { dragHasFiles } from '../../../ui/dragHasFiles';
import styles from './AssetDropZone.module.css';
import { importIntoClassic, type ModelHandler } from './importIntoClassic';

interface AssetDropZoneProps {
  readonly children: ReactNode;
  /** Gets the hidden folder picker once, for a button elsewhere that opens it. */
  readonly onFolderInputRefReady: (picker: RefObject<HTMLInputElement | null>) => void;
  readonly onModelImport?: ModelHandler;
}

/** The classic editor's work area: takes dropped files, and folders of PNG frames through its picker. */
export function AssetDropZone(props: AssetDropZoneProps) {
  const { children, onFolderInputRefReady, onModelImport } = props;
  const pickerRef = useRef<HTMLInputElement>(null);
  const [isDraggedOver, setDraggedOver] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the handle never changes
  useEffect(() => onFolderInputRefReady(pickerRef), []);

  const hover = (event: DragEvent) => {
    if (!dragHasFiles(event)) return;
    event.preventDefault();
    setDraggedOver(true);
  };
  const leave = (event: DragEvent) => {
    // Areas inside the zone raise leaves of their own.
    if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setDraggedOver(false);
  };
  const drop = (event: DragEvent) => {
    // A panel that stands elsewhere on the page passes its events on twice.
    if (!dragHasFiles(event) || event.defaultPrevented) return;
    event.preventDefault();
    setDraggedOver(false);
    void importIntoClassic([...event.dataTransfer.files].filter(isAcceptedFile), onModelImport);
  };
  const takeFolder = async (picker: HTMLInputElement) => {
    // Cleared, so that the same folder can be chosen again.
    if (await importPngFolder([...(picker.files ?? [])])) picker.value = '';
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard has the import buttons
    <div
      className={styles.zone}
      onDragEnter={hover}
      onDragOver={hover}
      onDragLeave={leave}
      onDrop={drop}
    >
      {children}
      <input
        ref={pickerRef}
        type="file"
        hidden
        multiple
        webkitdirectory=""
        accept="image/png"
        onChange={(event) => takeFolder(event.currentTarget)}
      />
      {isDraggedOver && (
        <div role="status" className={styles.overlay}>
          <p className={styles.title}>Drop files to import</p>
          <p>Models, textures, LUTs, sequences, fonts, Lua and filter audio</p>
          <p>Supported: GLB, GLTF, PNG, JPG, GIF, Video, TTF, OTF, LUA, WAV, MP3, FLAC</p>
          <p>Tip: Use File → Import PNG Sequence for folders</p>
        </div>
      )}
    </div>
  );
}
