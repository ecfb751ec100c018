import { configure } from '@testing-library/react-native'

// On a busy machine a second passes quickly.
configure({ asyncUtilTimeout: 15_000 })
