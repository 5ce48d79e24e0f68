#include "engine/files/plist.h"

#include <gtest/gtest.h>

namespace {

const char* sample = R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//x//DTD PLIST 1.0//EN" "x.dtd">
<plist version="1.0">
<dict>
    <!-- <key>not</key><string>there</string> -->
    <key>angle</key><real>-12.5</real>
    <key>maxParticles</key><integer> 40 </integer>
    <key>spelled</key><string>7.25</string>
    <key>name</key><string>a &lt;b&gt; &amp; &quot;c&quot; &unknown;</string>
    <key>empty</key><string/>
    <key>on</key><true/>
    <key>off</key><false></false>
    <key>list</key>
    <array><integer>1</integer><dict/><string>three</string></array>
    <key>inner</key><dict><key>size</key><string>{3,4}</string></dict>
</dict>
</plist>)";

TEST(Plist, ReadsEveryKindOfValue) {
    Plist plist = Plist::parse(sample);
    ASSERT_EQ(plist.kind(), Plist::Dictionary);
    EXPECT_EQ(plist.size(), 9u);
    EXPECT_EQ(plist["angle"].number(), -12.5);
    EXPECT_EQ(plist["maxParticles"].integer(), 40);
    EXPECT_EQ(plist["spelled"].number(), 7.25);
    EXPECT_EQ(plist["name"].text(), "a <b> & \"c\" &unknown;");
    EXPECT_EQ(plist["empty"].kind(), Plist::Text);
    EXPECT_TRUE(plist["on"].boolean());
    EXPECT_FALSE(plist["off"].boolean(true));
    EXPECT_EQ(plist["list"].size(), 3u);
    EXPECT_EQ(plist["list"][2].text(), "three");
    EXPECT_EQ(plist["inner"]["size"].text(), "{3,4}");
}

TEST(Plist, GivesDefaultsForWhatIsNotThere) {
    Plist plist = Plist::parse(sample);
    EXPECT_FALSE(plist["not"]);
    EXPECT_EQ(plist["not"]["deeper"][5].number(3), 3);
    EXPECT_EQ(plist["name"].number(-1), -1);
    EXPECT_EQ(Plist::parse("<real>1e300</real>").integer(), 2147483647);
    EXPECT_TRUE(plist["name"].boolean(true));
}

TEST(Plist, DamagedFileGivesNothing) {
    std::string whole = sample;
    size_t end = whole.find("</dict>\n</plist>");
    for (size_t length = 0; length < end; ++length)
        EXPECT_FALSE(Plist::parse(whole.substr(0, length))) << whole.substr(0, length);
    EXPECT_FALSE(Plist::parse("<plist><dict><string>no key</string></dict></plist>"));
    std::string deep;
    for (int i = 0; i < 100000; ++i) deep += "<array>";
    EXPECT_FALSE(Plist::parse(deep));
}

}  // namespace
