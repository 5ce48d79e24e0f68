#include "desktop/phone.h"

#include <cstdlib>

int main() {
    Device device;
    device.folder = std::string(std::getenv("HOME")) + "/.local/share/wyrmhollow";
    device.window = true;
    if (!phone::start(device)) return 1;
    phone::end(phone::runWindow());
}
