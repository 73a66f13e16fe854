/*
 * Turns the export's metadata into labelled fields, with no copy of its own except the tag text
 * being typed. Values come from the form, and each edit goes straight back as a change of one key,
 * so the footer and the file names follow while typing. Two choices take other routes: the package
 * type goes through the form's own type setter, and the category belongs to the library upload,
 * not to the metadata.
 */
import { useState } from 'react';
import {
  normalisePackageType,
  packageTypeInfo,
  packageTypeLabels,
  packageTypeOptions,
} from '../../../document/package/packageType';
import type { ProjectRecord } from '../../../document/projectRecord';
import { Field } from '../../../ui/controls/Field';
import { Select } from '../../../ui/controls/Select';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { isLeft } from '../../../ui/typedText';
import styles from './ExportDialog.module.css';
import { exportSlug, formatExportDate } from './exportMetadata';
import { MetadataField } from './MetadataField';
import type { ExportForm } from './useExportForm';
import type { LibraryUpload } from './useLibraryUpload';

interface MetadataSectionProps {
  readonly project: ProjectRecord;
  readonly form: ExportForm;
  readonly library: LibraryUpload;
}

/** What a store listing will say of the filter. */
export function MetadataSection({ project, form, library }: MetadataSectionProps) {
  // Each field hands over only the key it edits and relies on the form to keep the others.
  const { metadata, changeMetadata } = form;
  return (
    <section className={styles.section}>
      <SectionLabel>Metadata</SectionLabel>
      <div className={styles.fields}>
        <MetadataField
          label="Display name"
          value={metadata.displayName}
          onChange={(displayName) => changeMetadata({ displayName })}
        />
        <MetadataField
          label="ID"
          mono
          value={metadata.id}
          clean={exportSlug}
          onChange={(id) => changeMetadata({ id })}
        />
        <MetadataField
          label="Description"
          multiline
          value={metadata.description}
          onChange={(description) => changeMetadata({ description })}
        />
        <PackageType project={project} form={form} />
        <Tags tags={metadata.tags} onChange={(tags) => changeMetadata({ tags })} />
        <MetadataField
          label="Package version"
          mono
          value={metadata.version}
          onChange={(version) => changeMetadata({ version })}
        />
        <MetadataField
          label="Minimum SDK"
          mono
          value={metadata.minSDKVersion}
          onChange={(minSDKVersion) => changeMetadata({ minSDKVersion })}
        />
        <MetadataField
          label="Author"
          value={metadata.author}
          onChange={(author) => changeMetadata({ author })}
        />
        <MetadataField label="Created" value={formatExportDate(metadata.created)} />
        {library.isSignedIn && library.categories.length > 0 && <Category library={library} />}
      </div>
    </section>
  );
}

function PackageType({ project, form }: Pick<MetadataSectionProps, 'project' | 'form'>) {
  // What the manifest suggests. It is named beside the label even after another type was chosen,
  // and is the value shown as long as the form holds no type that normalises.
  const { detected } = packageTypeInfo(project.manifest);
  return (
    <Field
      label={<Label text="Type" aside={`· ${packageTypeLabels[detected]} detected`} />}
      layout="stacked"
    >
      <Select
        // In place of the field's label, which also tells what was detected.
        aria-labelledby={undefined}
        aria-label="Kelvra package type"
        value={normalisePackageType(form.packageType) ?? detected}
        options={packageTypeOptions(project.manifest.type)}
        onChange={(value) => {
          // The select gives back a plain string. Normalising narrows it to a package type, and a
          // value that yields none leaves the choice as it was.
          const type = normalisePackageType(value);
          if (type) form.chooseType(type);
        }}
      />
    </Field>
  );
}

interface TagsProps {
  readonly tags: readonly string[];
  /**
   * Gets the full list on each keystroke: trimmed, without empty tags, in the order typed.
   * Duplicates are passed on.
   */
  readonly onChange: (tags: string[]) => void;
}

/** Keeps the text as it is typed, or the comma before the next tag would vanish at once. */
function Tags({ tags, onChange }: TagsProps) {
  // Undefined while nobody is typing; the field then shows the form's tags joined by commas. Set
  // by the first change and dropped once the field is left.
  const [draft, setDraft] = useState<string>();
  // Typing "hat, ,fun," keeps that text in the field but hands over ["hat", "fun"]; after leaving,
  // the field reads "hat, fun".
  const change = (text: string) => {
    setDraft(text);
    onChange(
      text
        .split(',')
        .map((tag) => tag.trim())
        .filter(Boolean),
    );
  };
  return (
    <MetadataField
      label="Tags"
      value={draft ?? tags.join(', ')}
      onChange={change}
      onBlur={(event) => isLeft(event) && setDraft(undefined)}
    />
  );
}

/**
 * Stands first in the list, so that a chosen category can be taken back.
 */
const noCategory = { value: '', label: 'No category' };

/**
 * Rendered only for a signed-in user whose library has categories, so the list holds more than the
 * empty choice.
 */
function Category({ library }: { readonly library: LibraryUpload }) {
  const options = library.categories.map(({ id, name }) => ({ value: id, label: name }));
  return (
    <Field label={<Label text="Category" aside="· for My Library" />} layout="stacked">
      <Select
        value={library.categoryId}
        options={[noCategory, ...options]}
        onChange={library.setCategoryId}
      />
    </Field>
  );
}

function Label({ text, aside }: { readonly text: string; readonly aside: string }) {
  return (
    <>
      {text} <span className={styles.aside}>{aside}</span>
    </>
  );
}
