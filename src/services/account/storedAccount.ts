import { preCheckAccount } from '@/api/account'
import type { TypedAccount } from '@/utils/form/phoneRules'
import { RefusedError } from '@/utils/server/errors'

/** An account as the server has stored it. */
export interface StoredAccount extends Omit<TypedAccount, 'spellings'> {
  /** The salt for hashing the password. Missing if the account does not exist or has no password. */
  salt?: string
  /** The server's first answer that there is no such account. Missing if it exists. */
  refusal?: RefusedError
}

/**
 * Finds out how the server has stored an account. For the server, 01761234567 and 1761234567 are two accounts, although
 * they are one phone number. If both exist, the user means the one that they have typed, or the only one with a
 * password if they sign in with it. Sends no message to the phone.
 */
export async function findStoredAccount(
  { spellings, ...typedAccount }: TypedAccount,
  { needsPassword = false } = {},
): Promise<StoredAccount> {
  let accountWithoutSalt: StoredAccount | undefined
  let refusal: RefusedError | undefined
  for (const spelling of spellings) {
    try {
      const { data: salt } = await preCheckAccount(spelling)
      const account = { ...typedAccount, ...spelling, salt: salt ?? undefined }
      // the salt is empty for an account without a password, and may be missing for one that does not exist
      if (salt || (salt === '' && !needsPassword)) return account
      accountWithoutSalt ??= account
    } catch (error) {
      if (!(error instanceof RefusedError)) throw error
      refusal ??= error
    }
  }
  return accountWithoutSalt ?? { ...typedAccount, refusal }
}

/**
 * Returns a function that finds out how the server has stored the account in a form. Keeps the result until the user
 * changes the account.
 */
export function useStoredAccount(getTypedAccount: () => TypedAccount) {
  let previous: { key: string; account: StoredAccount } | undefined
  return async () => {
    const typedAccount = getTypedAccount()
    const { spellings } = typedAccount
    // e-mail addresses and the phone numbers of many countries have only one spelling
    if (spellings.length === 1) return typedAccount
    const key = JSON.stringify(spellings)
    if (previous?.key !== key) previous = { key, account: await findStoredAccount(typedAccount) }
    return previous.account
  }
}
