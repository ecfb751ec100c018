// First of all: the router remembers the address it finds, and some links carry a secret in it.
import '@/shell/pageAddress'
import 'expo-router/entry'
