// Build flags, set by `define` in angular.json. A configuration's list takes the place of the general one.

/** A build that the development server serves, beside simulated devices. */
declare const DEVELOPMENT: boolean;
/** The build that the browser tests run in; they may open any screen of it. */
declare const BUILT_FOR_TESTS: boolean;
declare const RUNNING_AS_WEBINTERFACE: boolean;
declare const RUNNING_AS_WEBINTERFACE_MYQUARV: boolean;

// Build settings, given with `ng build --define`, as in `--define "CLOUD_HOST='cloud.example.org'"`.

/** Host of the cloud service, with its port where it has one of its own. */
declare const CLOUD_HOST: string | undefined;
/** Host of the maker's web server, which has the lists of what a backup of a device's settings holds. */
declare const PARADEFS_HOST: string | undefined;
/** The key of 16 characters with which the cloud service deciphers passphrases. */
declare const CLOUD_CIPHER_KEY: string | undefined;
/** The cloud service's demonstration account. */
declare const CLOUD_DEMO_USER: string | undefined;
declare const CLOUD_DEMO_PASSWORD: string | undefined;
/** What the Wi-Fi modules of the devices ask for when they leave the factory. */
declare const WIFI_MODULE_PASSWORD: string | undefined;
