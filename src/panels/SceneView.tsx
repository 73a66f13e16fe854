export { LightingEditor } from '../../scene/panels/lighting/LightingEditor';
export { useLightsEditorStore } from '../../scene/panels/lighting/lightsEditorStore';
export { VIEWPORT_BACKGROUNDS } from '../../scene/viewport/backgrounds';
export { useScreenRectStore } from '../../scene/viewport/screenRectStore';
export { ViewportOnDemand as Viewport3D } from '../../scene/viewport/ViewportOnDemand';
export { useViewportStore } from '../../scene/viewport/viewportStore';
