/**
 * Holds the wording of the sign-in form: a table of texts looked up by the current step, and a
 * second one for the link between signing in and signing up.
 */
export type SignInMode = 'signin' | 'signup';
/**
 * 'code' is a step but no mode, so the table of links has no entry for it.
 */
export type SignInStep = SignInMode | 'code';

interface StepTexts {
  readonly heading: string;
  readonly submit: string;
  /**
   * A function for each step, so that callers can pass the address without asking which step uses
   * it.
   */
  readonly lead: (address: string) => string;
}

export const signInSteps: Readonly<Record<SignInStep, StepTexts>> = {
  signin: {
    heading: 'Welcome back',
    submit: 'Sign in',
    lead: () => 'Sign in to build filters and preview them on the real engine.',
  },
  signup: {
    heading: 'Create your account',
    submit: 'Create account',
    lead: () => 'Build filters, preview them on your own face, ship them to your app.',
  },
  code: {
    heading: 'Check your email',
    submit: 'Verify',
    lead: (address) => `Enter the 6-digit code we sent to ${address}.`,
  },
};

/** Under the form: the way to the other mode. */
export const otherMode: Readonly<
  Record<
    SignInMode,
    { readonly question: string; readonly link: string; readonly mode: SignInMode }
  >
> = {
  signin: { question: 'New to Kelvra?', link: 'Create an account', mode: 'signup' },
  signup: { question: 'Already have an account?', link: 'Sign in', mode: 'signin' },
};
