// Makes the key pair that releases are signed with: `key-pair.ts <private key file> <public key file>`.
import { generateKeyPairSync } from 'node:crypto'
import { writeFileSync } from 'node:fs'

const [privateFile, publicFile] = process.argv.slice(2)
if (!privateFile || !publicFile) throw new Error('Name the files for the private and the public key')
const { privateKey, publicKey } = generateKeyPairSync('ed25519', {
  privateKeyEncoding: { type: 'pkcs8', format: 'pem' },
  publicKeyEncoding: { type: 'spki', format: 'pem' },
})
// An existing key is never replaced: programs in the field would take no release any more.
writeFileSync(privateFile, privateKey, { mode: 0o600, flag: 'wx' })
writeFileSync(publicFile, publicKey, { flag: 'wx' })
