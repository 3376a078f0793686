/** Stored data of one user for the shop. */
export interface ShopOfUser {
  /**
   * Where the user was when they last opened the list of pick-up stores. Belongs to the agreed interface, although no
   * screen reads it.
   */
  user_latitude: number
  user_longitude: number
  /** Id of the group buy that the user has last viewed. The group-buy page shows it if it is opened without an id. */
  comGoodsId: string
}
