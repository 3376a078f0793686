/*
 * Keeps the address book of the signed-in user and suggests sample places nearby. Single addresses
 * are looked up among those `getAddresses` filters by uid, so another user's address id ends in
 * the same refusal as an unknown one.
 */
import type { AddressRequest } from '../../src/api/address'
import type { Address } from '../addresses'
import { getDistanceKm } from '../cities'
import { refuse, type Call } from '../protocol'
import { createSampleRestaurants } from '../restaurants'
import { paginate, type Feature } from '../world'

const address: Feature = world => {
  const getAddresses = ({ uid }: Call) => world.addresses.filter(address => address.uid === uid)
  const find = (call: Call, id: unknown) =>
    getAddresses(call).find(address => address.id === Number(id)) ?? refuse('This address is no longer there')
  // Compares by identity, so `chosen` must be the stored object, not a copy.
  function makeDefault(call: Call, chosen: Address) {
    for (const address of getAddresses(call)) address.isDefault = address === chosen
  }
  return {
    'GET address/list': call => paginate(getAddresses(call), call),
    'GET address/detail/:id': call => find(call, call.params.id),

    'POST address/edit': call => {
      const { id, address: region, isDefault, realName, phone, detail } = call.body as AddressRequest
      // For example, "13812345678" and "+60123456789" pass as phones, while "+60 123456789" fails
      // because of the space.
      if (!realName || !detail || !region?.province || !/^(\+\d{8,15}|1[3-9]\d{9})$/.test(phone))
        refuse('Something is missing in this address')
      const values = { realName, phone, detail, ...region }
      // An edit gets the stored object, which the assignment below changes in place; a new address
      // takes the highest id plus one, or 1 when there are none.
      const address = Number(id)
        ? find(call, id)
        : {
            id: Math.max(0, ...world.addresses.map(address => address.id)) + 1,
            uid: call.uid!,
            isDefault: false,
            ...values,
          }
      Object.assign(address, values)
      if (!Number(id)) world.addresses.push(address)
      // Must come after the push, since `makeDefault` goes through `world.addresses`.
      if (isDefault) makeDefault(call, address)
      else address.isDefault = false
      return { id: address.id }
    },

    'POST address/default/set': call => makeDefault(call, find(call, call.body.id)),
    'POST address/del': call => void world.addresses.splice(world.addresses.indexOf(find(call, call.body.id)), 1),

    'GET places/near': ({ query }) => {
      const position = { latitude: Number(query.latitude), longitude: Number(query.longitude) }
      return createSampleRestaurants()
        .map(({ address, ...place }) => ({ address, distance: getDistanceKm(position, place) }))
        .filter(({ distance }) => distance < 20)
        .sort((a, b) => a.distance - b.distance)
        .slice(0, 8)
        .map(({ address }) => ({ address }))
    },
  }
}

export default address
