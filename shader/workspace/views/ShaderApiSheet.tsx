/*
 * Shows a side sheet with two views of one model built from the open shader: the list of what it
 * can call, and the source of the generated header. The view on show also decides what the footer
 * button copies and which texts stand beside it. Two timers run apart from that: one holds the
 * content back while the sheet opens, the other takes the note about a copy away.
 */
import { useEffect, useMemo, useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { Skeleton } from '../../../ui/controls/Skeleton';
import { copyTextToClipboard } from '../../../ui/copyText';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import { SideSheet } from '../../../ui/modal/SideSheet';
import { useFieldId } from '../../../ui/modal/useFieldId';
import { buildAiShaderBrief } from '../aiBrief';
import { buildApiReference } from '../buildApiReference';
import type { EditedShader } from '../editedShader';
import { ApiReferenceView } from './ApiReferenceView';
import { GeneratedHeaderView } from './GeneratedHeaderView';
import styles from './ShaderApiSheet.module.css';

export type ReferenceView = 'api' | 'header';

interface ShaderApiSheetProps {
  readonly shader: EditedShader;
  readonly firstView?: ReferenceView;
  readonly onClose: () => void;
}

/** The sheet slides in before its long list is drawn. */
const openingMs = 120;
const copyNoteMs = 2200;

const viewItems = [
  { value: 'api', label: 'What you can call' },
  { value: 'header', label: 'The generated header' },
];

/** All that the open shader can call, and the header that makes it so. */
export function ShaderApiSheet({ shader, firstView = 'api', onClose }: ShaderApiSheetProps) {
  const titleId = useFieldId();
  // The prop sets the starting view only; a later change of firstView does not move an open sheet.
  const [view, setView] = useState(firstView);
  const [isReady, setReady] = useState(false);
  // Keeps the view that was copied next to the outcome, so that the note of one view does not show
  // under the other.
  const [copied, setCopied] = useState<{ view: ReferenceView; done: boolean } | null>(null);
  const model = useMemo(() => buildApiReference(shader), [shader]);
  const { header, headerFileName } = model;

  useEffect(() => {
    const timer = setTimeout(() => setReady(true), openingMs);
    return () => clearTimeout(timer);
  }, []);
  // A second copy stores a new object even when its values are equal, so the effect runs again and
  // the note gets its full 2200 ms from the last copy.
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(null), copyNoteMs);
    return () => clearTimeout(timer);
  }, [copied]);

  const copy = async () => {
    // The brief takes the model already built here, so it agrees with the list on show.
    const text = view === 'api' ? buildAiShaderBrief(shader, model) : header.source;
    // The view is the one from the click. If the user switches while the clipboard is still
    // writing, the outcome belongs to the view that was copied.
    setCopied({ view, done: await copyTextToClipboard(text) });
  };
  const texts = {
    api: {
      copy: 'Copy for AI',
      copied: 'Copied — paste it with your request to an AI.',
      idle: 'Names come from the runtime, not from Studio’s copy.',
    },
    header: {
      copy: 'Copy the header',
      copied: `Copied — ${headerFileName}.`,
      idle: `${header.lineCount} lines, written from the catalogue for this attach point.`,
    },
  }[view];
  // Copy under 'api', then switch to 'header' within 2200 ms: this is null and the idle text
  // shows. Switch back in time and the note is there again.
  const last = copied?.view === view ? copied : null;
  const refused = 'The clipboard refused. Select the text and copy it by hand.';

  return (
    <ModalOverlay align="right" labelledBy={titleId} onClose={onClose}>
      <SideSheet
        width={680}
        title="What this shader can call"
        titleId={titleId}
        subtitle={model.head}
        onClose={onClose}
        footer={
          <>
            <p role="status" className={styles.status}>
              {last ? (last.done ? texts.copied : refused) : texts.idle}
            </p>
            <Button variant="primary" onClick={copy}>
              {last ? (last.done ? 'Copied' : 'Could not copy') : texts.copy}
            </Button>
          </>
        }
      >
        <SegmentedControl
          aria-label="Reference or generated header"
          items={viewItems}
          value={view}
          onChange={(next) => setView(next as ReferenceView)}
        />
        <div className={styles.content}>
          {!isReady && <Skeleton label="Reading the contract for this runtime" />}
          {isReady && view === 'api' && <ApiReferenceView model={model} />}
          {isReady && view === 'header' && (
            <GeneratedHeaderView name={headerFileName} text={header.source} />
          )}
        </div>
      </SideSheet>
    </ModalOverlay>
  );
}
