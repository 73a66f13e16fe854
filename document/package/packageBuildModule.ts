/** What views load on demand when they first need to build or import a package. */
export { buildCheckedPackage } from '../rules/checkedPackage';
export { buildKelvraPackage } from './buildPackage';
export { importKelvraPackage } from './importPackage';
