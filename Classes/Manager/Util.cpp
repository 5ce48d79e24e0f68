#include "Classes/Manager/Util.h"

#include "Classes/Manager/GameManager.h"
#include "engine/base/clock.h"
#include "engine/base/text.h"

#include <algorithm>
#include <chrono>

#include <openssl/evp.h>

namespace Util {

std::string util_add_comma_to_num(std::string_view digits) {
    std::string text;
    size_t sign = digits.starts_with('-') ? 1 : 0;
    for (size_t i = 0; i < digits.size(); ++i) {
        if (i > sign && (digits.size() - i) % 3 == 0) text += ',';
        text += digits[i];
    }
    return text;
}

static constexpr std::string_view alphabet =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string base64_encode(std::string_view bytes) {
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t three = 0;
        for (size_t k = 0; k < 3; ++k)
            three = three << 8 | (i + k < bytes.size() ? static_cast<unsigned char>(bytes[i + k]) : 0u);
        for (size_t k = 0; k < 4; ++k)
            text += i + k <= bytes.size() ? alphabet[three >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::string base64_decode(std::string_view text) {
    std::string bytes;
    uint32_t bits = 0;
    int count = 0;
    for (char c : text) {
        size_t value = alphabet.find(c);
        if (value == std::string_view::npos) continue;
        bits = bits << 6 | static_cast<uint32_t>(value);
        count += 6;
        if (count < 8) continue;
        count -= 8;
        bytes += static_cast<char>(bits >> count & 0xFF);
    }
    return bytes;
}

size_t findAny(std::string_view text, std::string_view characters, size_t from) {
    return characters.size() == 1 ? text.find(characters[0], from) : text.find_first_of(characters, from);
}

std::vector<std::string> StringSplit(std::string_view text, std::string_view separators) {
    std::vector<std::string> pieces;
    while (!text.empty()) {
        size_t end = std::min(findAny(text, separators), text.size());
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return pieces;
}

std::vector<std::string> strSplit(std::string_view text, std::string_view separators) {
    auto pieces = StringSplit(text, separators);
    std::erase(pieces, "");
    return pieces;
}

int getStringUTF8Len(std::string_view text) {
    int width = 0;
    while (!text.empty()) width += nextCharacter(text) < 0x80 ? 1 : 2;
    return width;
}

// The phones' own calendar ends in 2038. Dates beyond have the hours of one before it with the same weekdays.
std::tm calendar(int64_t seconds) {
    constexpr int64_t year9999 = 253370764800;                    // nobody needs dates beyond
    constexpr int64_t lastKnown = 2145916800;                     // the first day of 2038
    constexpr int64_t cycle = int64_t{28 * 365 + 7} * 24 * 3600;  // of the weekdays
    seconds = std::clamp(seconds, -lastKnown, year9999);
    int64_t cycles = std::max<int64_t>(seconds - lastKnown + cycle, 0) / cycle;
    std::time_t known = static_cast<std::time_t>(seconds - cycles * cycle);
    std::tm local{};
    localtime_r(&known, &local);
    if (!cycles) return local;
    using namespace std::chrono;
    year_month_day day(floor<days>(sys_seconds(std::chrono::seconds(seconds + local.tm_gmtoff))));
    local.tm_year = static_cast<int>(day.year()) - 1900;
    local.tm_mon = static_cast<int>(static_cast<unsigned>(day.month())) - 1;
    local.tm_mday = static_cast<int>(static_cast<unsigned>(day.day()));
    return local;
}

int day(int64_t seconds) {
    std::tm date = calendar(seconds);
    return date.tm_year * 10000 + date.tm_mon * 100 + date.tm_mday;
}
int today() { return day(Clock::seconds()); }

std::string localTime() {
    std::tm local = calendar(Clock::seconds());
    return format("%d-%02d-%02d-%02d:%02d:%02d", local.tm_year + 1900, local.tm_mon + 1, local.tm_mday,
                  local.tm_hour, local.tm_min, local.tm_sec);
}

static std::string digest(std::string_view bytes, const EVP_MD* kind) {
    unsigned char sum[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), sum, &size, kind, nullptr);
    std::string text;
    for (unsigned i = 0; i < size; ++i) text += format("%02x", sum[i]);
    return text;
}
std::string minutesLeft(int64_t seconds) {
    int left = static_cast<int>(std::max<int64_t>(seconds, 0));
    return format("%d'%02d''", left / 60, left % 60);
}
static std::string hours(const char* pattern, int64_t seconds) {
    int left = static_cast<int>(std::max<int64_t>(seconds, 0));
    return format(pattern, left / 3600, left / 60 % 60, left % 60);
}
std::string hoursLeft(int64_t seconds) { return hours("%d'%02d'%02d''", seconds); }
std::string clockLeft(int64_t seconds) { return hours("%02d:%02d:%02d", seconds); }

std::string md5(std::string_view bytes) { return digest(bytes, EVP_md5()); }
std::string sha1(std::string_view bytes) { return digest(bytes, EVP_sha1()); }

std::string getUserNoMD5() {
    int masked = GameManager::getInstance()->getUserNo() ^ WEB_USER_MASK;
    if (masked == 0) return {};
    long long now = Clock::seconds();
    return format("us=%d&md=%s&ti=%lld&gi=W1", masked,
                  md5(std::to_string(masked) + std::to_string(now)).c_str(), now);
}

}  // namespace Util
