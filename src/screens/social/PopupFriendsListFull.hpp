#pragma once
#include "ui/UIBase.hpp"

// Says that the list of friends is full. It comes and goes at once, and only the back action closes it.
class PopupFriendsListFull : public UIBase {};
