#pragma once

#include <string>

// The authorities that secure connections trust, as the app's packaged file "certificates.pem" holds them:
// a phone has no place of its own where they could be found. Empty without that file: the system's count.
const std::string& trustedCertificates();
