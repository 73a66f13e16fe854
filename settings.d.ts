/** Text of 32 bytes that filter packages are encrypted with; fixed at build time. */
declare const __KELVRA_PACKAGE_KEY__: string;
