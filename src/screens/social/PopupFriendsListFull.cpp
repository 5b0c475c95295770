/*
 * The popup adds no behaviour to what UIBase does.
 */
#include "screens/social/PopupFriendsListFull.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(PopupFriendsListFull, UIBase)
