#pragma once
#include <string>
#include <vector>

struct Account;

constexpr const char* GROWN_ACCOUNT_USAGE = "TIER [cards[=LEVEL]] [coins=N] [gems=N] [level=N] [chests=N] "
                                            "[tips] [bonus] [JSON]: makes an account and tells its guid";

// Lets the new account of a finished player seem to have come far, for scripts and tests. False for words that make no sense.
bool GrowAccount(Account& account, const std::vector<std::string>& words);

// Gives a new account a name, a picture and scores that follow from its id: for long lists.
void MakeOneOfCrowd(Account& account);
