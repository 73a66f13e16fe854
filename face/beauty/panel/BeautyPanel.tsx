/*
 * Puts the Beauty panel together: header, tab bar and the body of the chosen tab. One editing
 * object is created per panel and shared through context, so the header and the tabs work on the
 * same state. It is opened when the panel mounts and closed when it goes away. Recent colours are
 * read here and handed to the tab being shown.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { useProjectStore } from '../../../document/store/projectStore';
import { Tabs } from '../../../ui/controls/Tabs';
import { BeautyHeader } from './BeautyHeader';
import styles from './BeautyPanel.module.css';
import { BeautyContext, BeautyEditing } from './beautyEditing';
import { EyesTab } from './EyesTab';
import { MakeupTab } from './MakeupTab';
import { ReshapeTab } from './ReshapeTab';
import { SkinTab } from './SkinTab';
import { type RecentColours, useRecentColours } from './useRecentColours';

/**
 * The keys must match the values in beautyTabs, as the lookup below assumes a hit.
 */
const tabs: Readonly<Record<string, (colours: RecentColours) => ReactNode>> = {
  skin: SkinTab,
  makeup: MakeupTab,
  eyes: EyesTab,
  shape: ReshapeTab,
};

const beautyTabs = [
  { value: 'skin', label: 'Skin' },
  { value: 'makeup', label: 'Makeup' },
  { value: 'eyes', label: 'Eyes' },
  { value: 'shape', label: 'Reshape' },
] as const;

/**
 * Gives "beauty-skin" for "skin"; the tab bar and the tab panel share these ids.
 */
const panelIds = Object.fromEntries(beautyTabs.map(({ value }) => [value, `beauty-${value}`]));

/** Skin, makeup, lenses and reshape sliders of the filter. */
export function BeautyPanel() {
  // The initialiser runs for the first render only, so re-rendering doesn't replace the editing
  // object.
  const [editing] = useState(() => new BeautyEditing());
  // The function that open returns serves as the effect's cleanup; closing also brings back a
  // hidden beauty.
  useEffect(() => editing.open(), [editing]);
  const [tab, setTab] = useState<string>('skin');
  const colours = useRecentColours();
  // Without a project the tabs still render, just dimmed; undefined leaves the data attribute out
  // altogether.
  const hasProject = useProjectStore(({ project }) => project !== null);
  const Tab = tabs[tab]!;
  return (
    <BeautyContext value={editing}>
      <div className={styles.panel}>
        <BeautyHeader />
        <Tabs
          aria-label="Beauty section"
          value={tab}
          onChange={setTab}
          items={beautyTabs}
          panelIds={panelIds}
        />
        <div
          role="tabpanel"
          id={panelIds[tab]}
          aria-label={beautyTabs.find(({ value }) => value === tab)?.label}
          className={styles.tab}
          data-dimmed={!hasProject || undefined}
        >
          <Tab {...colours} />
        </div>
        {!hasProject && <p className={styles.text}>Open a project to save Beauty settings.</p>}
      </div>
    </BeautyContext>
  );
}
