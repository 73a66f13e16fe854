import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { create } from 'zustand';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { lazyPanelModules } from '../../workbench/lazyPanels';
import { useShellUi } from '../../workbench/shellUi';
import { StudioShell } from './StudioShell';

/* A file of its own, since a part that has loaded stays for all tests of a file. */
function LightingEditor() {
  return <p>Aim the lights</p>;
}

test('the 3D scene and live preview join the shell as soon as their modules exist', async () => {
  await page.viewport(1600, 900);
  const rect = { x: 10, y: 20, width: 100, height: 80, visible: true };
  const viewport = create(() => ({
    viewportBackground: '#222',
    setViewportBackground: vi.fn(),
    requestFit: vi.fn(),
    setGizmoEnabled: vi.fn(),
    setGizmoMode: vi.fn(),
    setSelectedModelAssetId: vi.fn(),
  }));
  const lights = create<{ visible: boolean; setVisible(visible: boolean): void }>((set) => ({
    visible: false,
    // A working setter, unlike the spies above, because the Lights button must really make the
    // editor appear.
    setVisible: (visible) => set({ visible }),
  }));
  const live = create(() => ({
    followBrowsers: true,
    devices: [{ deviceName: 'Chrome on desk', kind: 'browser' }],
  }));
  const scene = {
    Viewport3D: () => null,
    LightingEditor,
    VIEWPORT_BACKGROUNDS: [{ value: '#222', label: 'Slate' }],
    useViewportStore: viewport,
    useLightsEditorStore: lights,
    useScreenRectStore: create(() => ({ rect, faceRect: rect })),
  };
  const modules = lazyPanelModules as Record<string, () => Promise<object>>;
  // Has to happen before the mount, as a loader is asked when its part is first wanted.
  modules.SceneView = async () => scene;
  modules.LivePreview = async () => ({ PreviewWindowControl: () => null, useLivePreview: live });

  const { loadProject } = useProjectStore.getState();
  const project = { version: '1.0', name: 'Party', created: 0, modified: 0, assets: [] } as const;
  loadProject({ ...project, manifest: {} });
  const action = vi.fn();
  mount(
    <div style={{ position: 'fixed', inset: 0 }}>
      <StudioShell
        onBack={action}
        onSave={action}
        onSaveMenu={action}
        onExport={action}
        onAddLayer={action}
        buildPreviewPackage={vi.fn()}
      />
    </div>,
  );
  useShellUi.getState().select({
    id: 'models',
    name: 'Hat',
    kind: 'object',
    anchor: 'face',
    technicalName: 'hat_1',
  });
  await expect.element(page.getByText('Live in Chrome on desk')).toBeInTheDocument();
  // With browsers no longer followed, the connected one stops counting as live and the shell tells
  // what is being edited instead.
  live.setState({ followBrowsers: false });
  await expect.element(page.getByText('Editing the scene')).toBeInTheDocument();
  // The tag of the selected model belongs to the 3D view, so it is absent until that view is
  // chosen below.
  await expect.element(page.getByText('Hat · hat_1')).not.toBeInTheDocument();

  const { setGizmoEnabled, setGizmoMode, requestFit } = viewport.getState();
  await page.getByRole('radio', { name: '3D' }).click();
  await expect.element(page.getByText('Hat · hat_1')).toBeVisible();
  // No tool that transforms has been picked yet, so the gizmo stays off. Resize then turns it on,
  // in the mode that the scene calls "scale".
  expect(setGizmoEnabled).toHaveBeenLastCalledWith(false);
  await page.getByRole('button', { exact: true, name: 'Resize' }).click();
  expect(setGizmoEnabled).toHaveBeenLastCalledWith(true);
  expect(setGizmoMode).toHaveBeenLastCalledWith('scale');
  // Forgets the earlier calls, so the next check is about pinning alone: choosing that tool must
  // not touch the gizmo.
  setGizmoEnabled.mockClear();
  await page.getByRole('button', { exact: true, name: 'Pin to face' }).click();
  expect(setGizmoEnabled).not.toHaveBeenCalled();

  await page.getByRole('button', { exact: true, name: 'Lights' }).click();
  await expect.element(page.getByText('Aim the lights')).toBeVisible();
  await page.getByRole('button', { exact: true, name: 'Fit to view' }).click();
  expect(requestFit).toHaveBeenCalled();
});
