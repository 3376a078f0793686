/*
 * Manages the delivery addresses of the signed-in user and suggests places nearby. Addresses of
 * all users share one list in the world; every access goes through `own`, so someone else's
 * address is treated as missing.
 */
import type { AddressRequest } from '../../src/api/address'
import type { Address } from '../addresses'
import { distance } from '../cities'
import { refuse, type Call } from '../protocol'
import { sampleRestaurants } from '../restaurants'
import { pageOf, type Feature } from '../world'

const address: Feature = world => {
  const own = ({ uid }: Call) => world.addresses.filter(address => address.uid === uid)
  const find = (call: Call, id: unknown) => own(call).find(address => address.id === Number(id)) ?? refuse('This address is no longer there')
  function makeDefault(call: Call, chosen: Address) {
    // Sets the flag on all of the user's addresses, so exactly the chosen one has it.
    for (const address of own(call)) address.isDefault = address === chosen
  }
  return {
    'GET address/list': call => pageOf(own(call), call),
    'GET address/detail/:id': call => find(call, call.params.id),

    'POST address/edit': call => {
      const { id, address: region, isDefault, realName, phone, detail } = call.body as AddressRequest
      // Accepts + with 8 to 15 digits, or 11 digits that start with 13 to 19.
      if (!realName || !detail || !region?.province || !/^(\+\d{8,15}|1[3-9]\d{9})$/.test(phone)) refuse('Something is missing in this address')
      const values = { realName, phone, detail, ...region }
      // Without a usable id a new address is made, numbered one above the highest, or 1 if the
      // list is empty.
      const found = Number(id) ? find(call, id) : { id: Math.max(0, ...world.addresses.map(address => address.id)) + 1, uid: call.uid!, isDefault: false, ...values }
      Object.assign(found, values)
      // Must happen before makeDefault, which only reaches addresses in the list.
      if (!Number(id)) world.addresses.push(found)
      if (isDefault) makeDefault(call, found)
      else found.isDefault = false
      return { id: found.id }
    },

    'POST address/default/set': call => makeDefault(call, find(call, call.body.id)),
    'POST address/del': call => void world.addresses.splice(world.addresses.indexOf(find(call, call.body.id)), 1),

    'GET places/near': ({ query }) => {
      const here = { latitude: Number(query.latitude), longitude: Number(query.longitude) }
      // Keeps places at a distance below 20 and returns the nearest eight, without the distance.
      return sampleRestaurants()
        .map(({ address, ...place }) => ({ address, far: distance(here, place) }))
        .filter(({ far }) => far < 20)
        .sort((a, b) => a.far - b.far)
        .slice(0, 8)
        .map(({ address }) => ({ address }))
    },
  }
}

export default address
