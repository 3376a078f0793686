/** Shop data of one user. */
export interface ShopOfUser {
  /** The position last used to search for pick-up stores. */
  user_latitude: number
  user_longitude: number
  /** The last opened group buy, used for links without an id. */
  comGoodsId: string
}
