// Build flags, set by `define` in angular.json.
declare const RUNNING_AS_WEBINTERFACE: boolean;
declare const RUNNING_AS_WEBINTERFACE_MYQUARV: boolean;
