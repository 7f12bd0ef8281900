// Build flags, set by `define` in angular.json. A configuration's list takes the place of the general one.

/** A build that the development server serves, beside simulated devices. */
declare const DEVELOPMENT: boolean;
declare const RUNNING_AS_WEBINTERFACE: boolean;
declare const RUNNING_AS_WEBINTERFACE_MYQUARV: boolean;
