/*
 * Shows two reference lists, uniforms and landmark indices, whose entries copy GLSL text when
 * clicked. One state value says which list is open, and another which entry was copied last. A
 * successful copy sets the latter, which swaps that entry's icon and starts a timer that clears it
 * again.
 */
import { Check, Copy } from 'lucide-react';
import { type ReactNode, useEffect, useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { copyTextToClipboard } from '../../../ui/copyText';
import { icon } from '../../../ui/icons/icon';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { toast } from '../../../ui/notices/toast';
import styles from './CustomPassEditor.module.css';
import {
  builtinUniformReference,
  landmarkArray,
  landmarkIndexGroups,
  uniformGroups,
} from './passReference';

const CopyIcon = icon(Copy, 12);
const CopiedIcon = icon(Check, 12);
/**
 * How long the check mark stands in for the copy icon, in milliseconds.
 */
const copiedMs = 1200;

/** What a pass can read, ready to copy. One drawer at most is open. */
export function PassReferenceDrawers() {
  // A single value for both drawers, so opening one closes the other; null means both are closed.
  const [open, setOpen] = useState<'uniforms' | 'landmarks' | null>(null);
  // An object and not a bare string: copying the same entry twice gives a new object, so the
  // effect runs again and the check mark gets its full time anew.
  const [copied, setCopied] = useState<{ readonly name: string } | null>(null);
  useEffect(() => {
    if (!copied) return;
    const timer = setTimeout(() => setCopied(null), copiedMs);
    // Clears the old timer when another entry is copied or the component goes away. Without it, an
    // entry copied at 0 ms would wipe at 1200 ms the mark of one copied at 1000 ms.
    return () => clearTimeout(timer);
  }, [copied]);

  // The mark appears only after the clipboard has taken the text. On a refusal the toast gets the
  // text itself.
  const copy = async (name: string, text: string) => {
    if (await copyTextToClipboard(text)) setCopied({ name });
    else toast.error('The clipboard refused', text);
  };
  // The name is both the label and the mark's identity, while `text` is what gets copied: “Chin
  // tip” copies a one-element array that reads u_landmarks2D[152].
  const entry = (name: string, title: string, text: string): ReactNode => (
    <button type="button" title={title} className={styles.copy} onClick={() => copy(name, text)}>
      {name}
      {copied?.name === name ? <CopiedIcon aria-label="Copied" /> : <CopyIcon />}
    </button>
  );
  // A second click on the open drawer sets null and closes it.
  const toggle = (drawer: 'uniforms' | 'landmarks', label: string) => (
    <Button
      aria-expanded={open === drawer}
      onClick={() => setOpen(open === drawer ? null : drawer)}
    >
      {label}
    </Button>
  );

  return (
    <>
      <div className={styles.row}>
        {toggle('uniforms', 'Uniforms')}
        {toggle('landmarks', 'Landmarks')}
      </div>
      {open === 'uniforms' &&
        uniformGroups.map(({ id, title }) => (
          <section key={id} className={styles.group}>
            <SectionLabel>{title}</SectionLabel>
            {builtinUniformReference
              .filter(({ group }) => group === id)
              .map(({ name, type, note, declaration }) => (
                <div key={name}>
                  {entry(name, 'Copy declaration', declaration)}
                  <code> · {type}</code>
                  <p className={styles.text}>{note}</p>
                </div>
              ))}
          </section>
        ))}
      {open === 'landmarks' && (
        <section className={styles.group}>
          <p className={styles.text}>
            Indices into u_landmarks2D, normalized 0..1. Click to copy as a GLSL array. It belongs
            inside a function.
          </p>
          {landmarkIndexGroups.map((group) => (
            <div key={group.label}>
              {entry(group.label, 'Copy as GLSL array', landmarkArray(group))}
              <p className={styles.text}>{group.indices.join(', ')}</p>
            </div>
          ))}
        </section>
      )}
    </>
  );
}
