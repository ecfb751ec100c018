import { Text } from 'react-native'

export default function FirstPage() {
  return <Text>Kavro</Text>
}
