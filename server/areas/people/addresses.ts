import type { MywelfareAddress } from '@domain/records'
import type { Area } from '../../api'
import { isMobile } from '@domain/validators'
import { textOf } from '../../reading'
import { own, Refusal } from '../../refusals'

function checked({ name, tel, address, addressDetail }: Record<string, any>) {
  const fields = Object.fromEntries(Object.entries({ name, tel, address, addressDetail }).map(([field, value]) => [field, textOf(value, 200)]))
  if (!fields.name)
    throw new Refusal('请输入收件人姓名')
  if (!isMobile(fields.tel))
    throw new Refusal('请输入正确手机号')
  if (!fields.address)
    throw new Refusal('请选择所在城市')
  if (!fields.addressDetail)
    throw new Refusal('请输入详细地址')
  return fields as Pick<MywelfareAddress, 'name' | 'tel' | 'address' | 'addressDetail'>
}

declare module '../../store' {
  interface Kinds {
    address: MywelfareAddress
  }
}

export const addresses: Area = ({ get, post }, { store }) => {
  const addresses = store.records('address')

  post('app/mywelfareaddress/selectAddressByUserId', ({ user, body: { ifSelect } }) => ({
    list: addresses.find({ userId: user.id, ...Number(ifSelect) === 1 && { ifSelect: 1 } }),
  }))

  get('app/mywelfareaddress/info/:id', ({ user, params: { id } }) => ({ entity: own(addresses.get(id), user) }))

  post('app/mywelfareaddress/save', ({ user, body }) => ({
    mywelfareAddress: addresses.insert({ ...checked(body), userId: user.id, ifSelect: addresses.count({ userId: user.id }) ? 0 : 1 }),
  }))

  post('app/mywelfareaddress/update', ({ user, body }) => {
    addresses.update(own(addresses.get(body.id), user).id, checked(body))
  })

  post('app/mywelfareaddress/chooseSelectAddress', ({ user, body: { id } }) => {
    const chosen = own(addresses.get(id), user)
    for (const address of addresses.find({ userId: user.id, ifSelect: 1 }))
      addresses.update(address.id, { ifSelect: 0 })
    addresses.update(chosen.id, { ifSelect: 1 })
  })

  get('app/mywelfareaddress/delete/:id', ({ user, params: { id } }) => {
    addresses.remove({ id: own(addresses.get(id), user).id })
  })
}
