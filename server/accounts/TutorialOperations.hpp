#pragma once

class Api;

// What games report of their guided flows.
void AddTutorialOperations(Api& api);
