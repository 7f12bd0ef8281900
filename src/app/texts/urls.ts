const SITE = 'https://www.quarv.example';
const VIDEOS = 'https://videos.quarv.example';

/** The site's languages beside English. */
const TRANSLATED = ['de', 'fr', 'es'];

/** Web addresses by key. Screens reach them like texts, under "URLS". */
export const urls = (appLanguage: string) => {
  const language = TRANSLATED.includes(appLanguage) ? appLanguage : 'en';
  const site = `${SITE}/${language}`;
  const help = `${site}/help`;
  const update = `${VIDEOS}/${language}/update`;
  return {
    TICKET_SYSTEM: `${site}/ticket`,
    QUARV_INFO: {
      ADDRESS: `${site}/map`,
      FORUM: 'https://forum.quarv.example',
      HOMEPAGE: site,
      SUPPORT: `${site}/support`,
      PRIVACY_STATEMENT: `${site}/privacy`,
    },
    KNOWLEDGEBASE: {
      HOME: help,
      PAGE_DEVICES: help,
      PAGE_IONW: `${help}/ion-warden`,
      PAGE_KHW: `${help}/kh-warden`,
      TEXT_COMMANDS: `${help}/text-commands`,
      PAGE_WEBCAM: `${help}/app#webcam`,
      ARTICLE_CONTROL_KQ7_VIA_MD: `${help}/kq7-with-controller`,
      ARTICLE_EXPANSION_CARD_INSTALLATION: `${help}/expansion-cards`,
      ARTICLE_MYQUARV_IS_MOVING: `${SITE}/myquarv-is-moving`,
      ESP_MODULE_UPDATE: `${help}/firmware#wifi-module`,
    },
    DOWNLOADS: { ESP_UPDATE: `${help}/firmware#wifi-module`, KMT: `${help}/firmware` },
    VIDEO_INSTRUCTIONS: {
      UPDATE: {
        RODER2: `${update}/roder2`,
        LIRRAKQ7: `${update}/lirra-kq7`,
        MEDRIX3: `${update}/medrix3`,
        MEDRIX4: `${update}/medrix4`,
        MEDRIXMINI: `${update}/medrix4`,
        WIFI_MODULE: `${update}/wifi-module`,
      },
    },
  };
};
