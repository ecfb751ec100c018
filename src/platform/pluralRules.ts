/*
 * The phones' JavaScript engine has no plural rules of its own. Without them every plural text
 * silently takes the wrong form, so this is loaded before the message catalogs.
 */
import 'intl-pluralrules'
