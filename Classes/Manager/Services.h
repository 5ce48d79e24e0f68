#pragma once

#include <string>

// Where the game's services are. The packaged file "services.txt" names them, one a line ("game
// https://...:20081/"); one of the same name in the app's writable folder comes first.
namespace services {

std::string address(const std::string& service);  // ends in "/"; empty for one that is not named

}  // namespace services
