/*
 * A button that opens the template sheet. The sheet is mounted only while open, so each opening
 * starts with the first template, no typed values and no chosen script.
 */
import { FileCode2 } from 'lucide-react';
import { useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { icon } from '../../../ui/icons/icon';
import { EventTemplateSheet } from './EventTemplateSheet';

const TemplateIcon = icon(FileCode2, 13);

export function FromTemplateButton({ className }: { readonly className?: string }) {
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <Button icon={<TemplateIcon />} className={className} onClick={() => setOpen(true)}>
        From a template
      </Button>
      {isOpen && <EventTemplateSheet onClose={() => setOpen(false)} />}
    </>
  );
}
