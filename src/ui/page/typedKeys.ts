/**
 * Hands on what is typed on a keyboard while the screen is in front and no text field takes it;
 * `onKey` tells whether it used the key. A phone has no such keyboard.
 */
export function useTypedKeys(_onKey: (key: string) => boolean): void {}
