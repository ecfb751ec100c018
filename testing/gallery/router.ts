// Stands in for the navigation library: the gallery is one screen, and it is in front.

export const useIsFocused = () => true

const stay = () => {}
export const router = {
  push: stay,
  dismissTo: stay,
  replace: stay,
  back: stay,
  canGoBack: () => false,
}
