export { useBlendshapeClipStore } from '../../scene/panels/blendshapes/blendshapeClipStore';
