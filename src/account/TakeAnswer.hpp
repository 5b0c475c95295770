#pragma once

struct TypeInfo;

// Every answer tells some of the account. This puts it there, by the names and types of the answer's fields: a further
// number of the account is one more line in the .cpp. Rewards wait for the screen that hands them over, at most until
// something newer comes, and so do balances told beside them: the player sees them grow.
void TakeAnswer(void* answer, const TypeInfo& type);

// An answer that nobody waits for any more. Its rewards are in the account at once, and are told when the hub is free.
void TakeLateAnswer(void* answer, const TypeInfo& type);

// Once the hub is free it is shown as on coming there: Home tells what is new, any other page follows the account.
void ShowChangesOnHub();
