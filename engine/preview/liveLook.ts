import { asObject } from '../../base/json';
import { useProjectStore } from '../../document/store/projectStore';
import { applyBeautyEnabledFlag, beautyFromManifest } from '../../face/beauty/beautySettings';
import type { BeautyState } from '../../face/beauty/beautyState';
import { useReshape2dEditor } from '../../face/reshape/reshapeEditor';
import { currentReshape2dText } from '../../face/reshape/reshapeSession';
import type { NativePreviewDriver } from '../driver/nativePreviewDriver';
import { useEnginePreview } from '../useEnginePreview';

/** Beauty settings and the brushed face warp: a running engine takes both without a new package. */
export class LiveLook {
  private beauty: BeautyState | undefined;
  private reshapeText: string | undefined;

  constructor(
    private readonly driver: NativePreviewDriver,
    /** Called when the engine turns out to warp no faces. */
    private readonly onReshapeRefused: () => void,
  ) {}

  /** Follows the editors; gives a function that ends it. */
  begin(): () => void {
    const registry = useEnginePreview.getState();
    const endings = [
      registry.registerBeauty((state) => {
        this.beauty = state;
        this.applyBeauty();
      }),
      registry.registerReshape2d((json) => void this.applyReshape(json)),
      useProjectStore.subscribe(({ project }, before) => {
        if (project?.manifest.metadata !== before.project?.manifest.metadata) this.followReshape();
      }),
      useReshape2dEditor.subscribe(({ open, asset }, before) => {
        if (open !== before.open || asset !== before.asset) this.followReshape();
      }),
    ];
    return () => {
      for (const end of endings) end();
    };
  }

  /** For a new chain, which knows only what the package says. */
  renew(): void {
    this.followProject();
    this.applyBeauty();
    this.renewReshape();
  }

  renewReshape(): void {
    this.reshapeText = undefined;
    this.followReshape();
  }

  /** An undo may have changed the settings since; what only the editor knows stays. */
  private followProject(): void {
    const { project } = useProjectStore.getState();
    if (!this.beauty || !project) return;
    const { compare, reshapeEngine } = this.beauty;
    const settings = beautyFromManifest(asObject(project.manifest.metadata).beauty);
    this.beauty = { ...settings, compare, reshapeEngine };
  }

  private applyBeauty(): void {
    const { project } = useProjectStore.getState();
    if (!this.beauty) return;
    void this.driver.applyBeauty(applyBeautyEnabledFlag(this.beauty, project?.manifest));
  }

  private followReshape(): void {
    const text = currentReshape2dText();
    if (text === this.reshapeText) return;
    this.reshapeText = text;
    void this.applyReshape(text);
  }

  private async applyReshape(json: string): Promise<void> {
    await this.driver.applyReshape2dAsset(json);
    if (this.driver.lacksReshape2d) this.onReshapeRefused();
  }
}
