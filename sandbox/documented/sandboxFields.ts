const line = { isReply: true }

/** Fields that only the sandbox sends, because the API description leaves them open. No screen requires them. */
export default {
  'GET user': { followingCount: 0, likeCount: 0, signature: '' },
  'GET user/menu': { routine_my_menus: [{ group: '' }] },
  'GET seckill/header': [{ status: 2, timeSwap: 0 }],
  'GET combination/pink/:id': {
    storeCombination: { storeName: '', price: '', otPrice: '' },
    cid: 1,
    count: 1,
    stopTime: 0,
    isJoined: true,
    userList: [{ nickname: '', avatar: '' }],
  },
  'GET order/detail/:id': { orderInfoList: [line] },
  'GET order/list': { list: [{ orderInfoList: [line] }] },
}
