/** A number as others may see it: "138****0000". */
export const maskedPhone = (tel: string) => tel && `${tel.slice(0, 3)}****${tel.slice(7)}`
