/** What the shop keeps in the phone's storage. */
export interface StoredByShop {
  /** Where the user last looked for pick-up stores. */
  user_latitude: number
  user_longitude: number
  /** The group buy that was opened last: a link without an id leads back to it. */
  comGoodsId: string
}
