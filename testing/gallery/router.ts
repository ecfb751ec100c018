// Stands in for the navigation library: the gallery is one screen, and it is in front.

export const useIsFocused = () => true
