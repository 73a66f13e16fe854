/*
 * Lists the project's shader files with their placement and length, and leads on to the shader
 * editor or the template wizard. The files are derived from the shared project code on each
 * render, and both destinations are requested through one store, so the section keeps no state of
 * its own. With no files, the empty state offers the wizard in place of the list.
 */
import { assetText } from '../../document/parameters/textFiles';
import { SHADER_PLACEMENTS } from '../../shader/draft/placements';
import type { ShaderPlacement } from '../../shader/draft/shaderDraft';
import { useShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';
import { STARTER_SHADERS } from '../../shader/starters/starterShaders';
import { listShaderFiles } from '../../shader/workspace/listShaderFiles';
import { Button } from '../../ui/controls/Button';
import { EmptyState } from '../../ui/controls/EmptyState';
import { IconButton } from '../../ui/controls/IconButton';
import { ListRow } from '../../ui/controls/ListRow';
import { StatusPill } from '../../ui/controls/StatusPill';
import { PlusIcon } from './codeIcons';
import { lineCount } from './lineCount';
import { PanelNote, PanelSection } from './PanelSection';
import { RowList } from './RowList';
import type { ProjectCode } from './useProjectCode';

/**
 * Read once when the module loads, and used both in the section's note and in the button under the
 * list.
 */
const count = STARTER_SHADERS.length;
/**
 * Takes the store's action at click time, so it needs no hook and can be shared by all three
 * buttons.
 */
const openWizard = () => useShaderEditorRequests.getState().openWizard();

export function ShadersSection({ code }: { readonly code: ProjectCode }) {
  // Lifts the asset's id to the top level for the row key and for openEditor. The spread makes new
  // objects, so the entries returned by listShaderFiles are not changed.
  const files = listShaderFiles(code).map((file) => ({ ...file, id: file.asset.id }));
  return (
    <PanelSection
      title="Shaders"
      note={`${count} starting points`}
      action={
        <IconButton label="New shader from a template" onClick={openWizard}>
          <PlusIcon />
        </IconButton>
      }
    >
      {files.length === 0 ? (
        <EmptyState
          title="No shader files"
          hint="Start with a working effect, then edit its GLSL and connect its inputs here."
          action={<Button onClick={openWizard}>Explore templates</Button>}
        />
      ) : (
        <>
          <RowList label="Shader files" items={files}>
            {(file, isTabStop, choose) => (
              <ListRow
                key={file.id}
                tabbable={isTabStop}
                label={<code>{file.asset.name}</code>}
                secondary={`${SHADER_PLACEMENTS[file.attach].placeShort} · ${lineCount(assetText(file.asset))}`}
                trailing={
                  file.orphan ? (
                    <StatusPill tone="warning">not connected</StatusPill>
                  ) : (
                    <StatusPill>{stageOf(file.attach)}</StatusPill>
                  )
                }
                onSelect={() => {
                  // Without this call the tab stop would stay on the row that had it before,
                  // though another was opened.
                  choose();
                  useShaderEditorRequests.getState().openEditor(file.id);
                }}
              />
            )}
          </RowList>
          <Button onClick={openWizard}>Explore {count} templates</Button>
        </>
      )}
      <PanelNote>
        Open a file to edit it, connect image or sequence inputs, compile it, and add a copyable AI
        brief.
      </PanelNote>
    </PanelSection>
  );
}

/**
 * Asked only for connected files; an orphan shows its own pill instead, although its placement
 * still appears in the line under its name. The last branch takes every placement other than
 * `post` and `mask`, so one added later would read as "before 3D" until it gets a case here.
 */
function stageOf(placement: ShaderPlacement): string {
  if (placement === 'post') return 'after 3D';
  return placement === 'mask' ? 'face mask' : 'before 3D';
}
