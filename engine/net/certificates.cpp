/*
 * Reads the packaged file at the first call and keeps it.
 */
#include "engine/net/certificates.h"

#include "engine/files/files.h"

const std::string& trustedCertificates() {
    static const std::string certificates = files::readPackaged("certificates.pem").value_or("");
    return certificates;
}
