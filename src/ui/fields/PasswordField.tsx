import { Field, type FieldProps } from './Field'

/** A field for a password, which can be shown and which password managers fill and save. */
export function PasswordField({
  isNew = false,
  ...field
}: FieldProps & {
  /** Whether the password is being chosen here. */
  isNew?: boolean
}) {
  return (
    <Field
      secureTextEntry
      revealable
      autoCapitalize="none"
      autoCorrect={false}
      autoComplete={isNew ? 'new-password' : 'current-password'}
      textContentType={isNew ? 'newPassword' : 'password'}
      {...field}
    />
  )
}
