import { jest } from '@jest/globals'
import { AccessibilityInfo } from 'react-native'

// The phones' own engine needs a phone.
jest.mock('@/data/database/client', () => require('./databaseClient'))

// Animations have no phone to run on.
jest.mock('react-native-reanimated', () => require('react-native-reanimated/mock'))
jest.mock('react-native-worklets', () => require('react-native-worklets/lib/module/mock'))
// Sheets stand in their place at once, as where the system is to show less motion.
jest.mocked(AccessibilityInfo.isReduceMotionEnabled).mockResolvedValue(true)

// A device on which nothing has been tapped.
jest.mock('expo-notifications', () => ({
  ...jest.requireActual<typeof import('expo-notifications')>('expo-notifications'),
  getLastNotificationResponse: () => null,
  addPushTokenListener: () => ({ remove() {} }),
  addNotificationResponseReceivedListener: () => ({ remove() {} }),
}))

// The system's own picker.
jest.mock('@react-native-community/datetimepicker', () => ({
  __esModule: true,
  default: () => null,
  DateTimePickerAndroid: { open: jest.fn(), dismiss: jest.fn() },
}))

// The toolkit's own modal, on a stand-in for the system's.
jest.mock('react-native/Libraries/Modal/Modal', () =>
  jest.requireActual('react-native/Libraries/Modal/Modal'),
)
jest.mock('react-native/Libraries/Modal/RCTModalHostViewNativeComponent', () =>
  require('./modalHost'),
)
