/** A phone number as others see it: "138****0000". */
export const maskedPhone = (tel?: string | null) => (tel ?? '').replace(/^(\d{3})\d{4}(\d{4})$/, '$1****$2')
