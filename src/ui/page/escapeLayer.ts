/** What a layer is: a bottom panel closes before the screen that it stands on. */
export type EscapeKind = 'screen' | 'panel'

/** Offers a close action to the browser's Escape key; a phone has none. */
export function useEscapeLayer(
  _onClose: () => void,
  _active: boolean,
  _kind: EscapeKind = 'screen',
): void {}
