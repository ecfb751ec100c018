// Only browsers go back by themselves; a phone asks the screen in front.
export {}
