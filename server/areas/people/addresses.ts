/*
 * Keeps the delivery addresses of users, with one of them marked by `ifSelect: 1` as the selected
 * one. Calls that name an address by its id pass it through `requireOwn` before they read or
 * change it. Saving is repeatable by the key `begun`, which an update clears.
 */
import type { MywelfareAddress } from '@domain/records'
import type { Area } from '../../api'
import { isMobile } from '@domain/validators'
import { Refusal, requireOwn } from '../../refusals'

/**
 * Throws at the first field that fails, so the user sees one message at a time, in this order.
 */
function checkAddress({ name, tel, address, addressDetail }: Pick<MywelfareAddress, 'name' | 'tel' | 'address' | 'addressDetail'>) {
  if (!name)
    throw new Refusal('请输入收件人姓名')
  if (!isMobile(tel))
    throw new Refusal('请输入正确手机号')
  if (!address)
    throw new Refusal('请选择所在城市')
  if (!addressDetail)
    throw new Refusal('请输入详细地址')
}

declare module '../../store' {
  interface Kinds {
    address: MywelfareAddress
  }
}

export const addresses: Area = ({ get, post }, { store }) => {
  const addresses = store.records('address')

  post('app/mywelfareaddress/selectAddressByUserId', ({ user, body: { ifSelect } }) => ({
    list: addresses.find({ userId: user.id, ...ifSelect && { ifSelect } }),
  }))

  get('app/mywelfareaddress/info/:id', ({ user, params: { id } }) => ({ entity: requireOwn(addresses.get(id), user) }))

  post('app/mywelfareaddress/save', ({ user, body }) => {
    checkAddress(body)
    // A repeated request with the same key updates the address saved the first time instead of
    // adding a second. An empty key must not be looked up, because it would match addresses whose
    // key an update has cleared.
    const { begun } = body
    const alreadySaved = begun && addresses.first({ userId: user.id, begun })
    return {
      mywelfareAddress: alreadySaved
        ? addresses.update(alreadySaved.id, body)
        : addresses.insert({ ...body, userId: user.id, ifSelect: addresses.count({ userId: user.id }) ? 0 : 1 }),
    }
  })

  post('app/mywelfareaddress/update', ({ user, body: { id, ...fields } }) => {
    const before = requireOwn(addresses.get(id), user)
    // The merged record is checked, so a client may send just the changed fields, but can't blank
    // a required one.
    checkAddress({ ...before, ...fields })
    // Clears the idempotency key. Otherwise a late retry of the first request would undo these changes.
    addresses.update(id, { ...fields, begun: '' })
  })

  post('app/mywelfareaddress/chooseSelectAddress', ({ user, body: { id } }) => {
    const chosen = requireOwn(addresses.get(id), user)
    // The old selection is cleared before the new one is set. In the reverse order, this loop
    // would also clear the address just chosen.
    for (const address of addresses.find({ userId: user.id, ifSelect: 1 }))
      addresses.update(address.id, { ifSelect: 0 })
    addresses.update(chosen.id, { ifSelect: 1 })
  })

  get('app/mywelfareaddress/delete/:id', ({ user, params: { id } }) => {
    addresses.remove({ id: requireOwn(addresses.get(id), user).id })
  })
}
