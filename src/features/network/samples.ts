/** The inputs with which the walk through all screens opens these, by their names; the others open with their defaults. */
export const samples = {
  'interface-configuration-modal': {
    kind: 'client',
    settings: {
      ...{ wifiEnabled: null, sta_active: true, sta_ssid: 'Reef', sta_encryption: 4, sta_encryptiontype: null },
      ...{ sta_passphrase: 'kelp-forest', sta_dhcp: false, sta_ipa_addr: '192.168.1.50' },
      ...{ sta_ipa_subnet: '255.255.255.0', sta_ipa_gw: '192.168.1.1', sta_ipa_dns: '', sta_ipa_dns2: '' },
    },
  },
};
