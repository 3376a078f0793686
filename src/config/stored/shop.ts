/** What the shop keeps of its user. */
export interface ShopOfUser {
  /** Where the user last looked for pick-up stores. */
  user_latitude: number
  user_longitude: number
  /** The group buy that was opened last: a link without an id leads back to it. */
  comGoodsId: string
}
