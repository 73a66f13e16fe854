export { LightingEditor } from '../../scene/panels/lighting/LightingEditor';
export { useLightsEditorStore } from '../../scene/panels/lighting/lightsEditorStore';
export { VIEWPORT_BACKGROUNDS } from '../../scene/viewport/backgrounds';
export { useScreenRectStore } from '../../scene/viewport/screenRectStore';
export { Viewport3D } from '../../scene/viewport/Viewport3D';
export { useViewportStore } from '../../scene/viewport/viewportStore';
