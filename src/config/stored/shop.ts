/** Stored data of one user for the shop. */
export interface ShopOfUser {
  /** The position from which the user has last searched for a store. */
  user_latitude: number
  user_longitude: number
  /** Id of the group buy that the user has last opened. Its page shows it if a link contains no id. */
  comGoodsId: string
}
