import '../../face/mask/maskSession';

export { useFaceMaskStore } from '../../face/mask/faceMaskStore';
