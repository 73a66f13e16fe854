export function RootView() {
  return <main>Kelvra Studio</main>;
}
