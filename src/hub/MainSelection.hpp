#pragma once

// The pages of the hub, in their order from left to right.
enum class eMainSelectionType { None = -1, Events, Team, Home, Store, Social, COUNT };

// The tabs of the Store page, from the left.
enum class eStoreTabType { Featured, Daily, Skins, Chests, Currency, Vip, Social, Free, COUNT };
