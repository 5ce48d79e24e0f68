#include "engine/draw/particles.h"

#include "engine/files/files.h"
#include "engine/scene/scene.h"
#include "tests/Draw/screen.h"
#include "tests/support/folder.h"
#include "tests/support/pictures.h"

namespace {

class ParticlesTest : public testing::Test {
protected:
    void SetUp() override {
        files::setPackage(folder.path);
        ASSERT_TRUE(files::makeFolder(folder.path + "Particle"));
        put("Particle/dot.png", makePng(4, 4, [](int, int) { return white; }));
        scene = Scene::create();
        Director::get().replace(scene);
        frame(0);
    }
    void put(const std::string& name, const std::string& content) {
        ASSERT_TRUE(files::write(folder.path + name, content));
    }
    using Values = std::vector<std::pair<const char*, double>>;
    // Ten a second, each living for two, white and 20 wide, unless the values say otherwise.
    Particles* make(const Values& values, const char* picture = "dot.png") {
        Values all{{"maxParticles", 20},   {"particleLifespan", 2},    {"duration", -1},
                   {"startColorRed", 1},   {"startColorGreen", 1},     {"startColorBlue", 1},
                   {"startColorAlpha", 1}, {"finishColorAlpha", 1},    {"startParticleSize", 20},
                   {"finishColorRed", 1},  {"finishParticleSize", -1}, {"blendFuncSource", 770}};
        std::string file = "<plist version=\"1.0\"><dict><key>textureFileName</key><string>";
        file.append(picture).append("</string>");
        for (auto& [name, value] : values)
            std::erase_if(all, [name = name](auto& one) { return std::string(one.first) == name; });
        all.insert(all.end(), values.begin(), values.end());
        for (auto& [name, value] : all)
            file += "<key>" + std::string(name) + "</key><real>" + std::to_string(value) + "</real>";
        put("Particle/test.plist", file + "</dict></plist>");
        return Particles::create("Particle/test.plist");
    }
    static void frame(double seconds) { Director::get().frame(seconds); }

    TestFolder folder;
    Ref<Scene> scene;
};

TEST_F(ParticlesTest, AsManyFlyInShortFramesAsInLongOnes) {
    Particles* smooth = scene->add(make({}));
    Particles* late = scene->add(make({}));
    late->stop();
    frame(0);
    for (int i = 0; i < 99; ++i) frame(0.01);
    EXPECT_EQ(smooth->count(), 10);
    EXPECT_EQ(late->count(), 0);
    late->start();
    frame(0.99);
    EXPECT_EQ(late->count(), 10);
    EXPECT_NEAR(smooth->count(), 20, 1);
    frame(3600);
    EXPECT_NEAR(smooth->count(), 20, 1);

    smooth->stop();
    frame(1);
    EXPECT_NEAR(smooth->count(), 10, 1);
    frame(1.1);
    EXPECT_EQ(smooth->count(), 0);
}

TEST_F(ParticlesTest, ABurstEnds) {
    Particles* burst = scene->add(make({{"duration", 0.5}}));
    Particles* shortest = scene->add(make({{"duration", 0}}));
    frame(0);
    frame(0.8);
    EXPECT_FALSE(burst->isStarted());
    EXPECT_EQ(burst->count(), 6);
    EXPECT_EQ(shortest->count(), 1);
    frame(1.8);
    EXPECT_EQ(burst->count(), 0);
}

TEST_F(ParticlesTest, FlyAndCircleAsTheFileSays) {
    struct Case {
        const char* what;
        Values values;
        Point place;  // of the only one, after a second of its ten
    } cases[] = {
        {"straight up", {{"angle", 90}, {"speed", 50}}, {0, 50}},
        {"falling", {{"gravityy", -100}, {"speed", 50}}, {50, -50}},
        {"pushed away", {{"radialAcceleration", 100}, {"speed", 50}}, {100, 0}},
        {"circling inwards",
         {{"emitterType", 1}, {"maxRadius", 100}, {"minRadius", 0}, {"angle", 180}, {"rotatePerSecond", 90}},
         {0, 90}},
    };
    Screen screen;
    for (auto& [what, values, place] : cases) {
        SCOPED_TRACE(what);
        values.insert(values.end(),
                      {{"maxParticles", 1}, {"particleLifespan", 10}, {"sourcePositionx", 300}});
        Particles* particles = scene->add(make(values));
        EXPECT_EQ(particles->getPosition(), (Point{300, 0}));
        particles->setPosition({400, 240});
        frame(0);
        for (int i = 0; i < 100; ++i) frame(0.01);
        screen.show(scene);
        Point at = Point{400, 240} + place;
        EXPECT_COLOR(screen.at(at), 255, 230, 230);  // on the way from white to red
        EXPECT_COLOR(screen.at(at + Point{0, 14}), 0, 0, 0);
        EXPECT_COLOR(screen.at(at - Point{14, 0}), 0, 0, 0);
        particles->remove();
    }
}

TEST_F(ParticlesTest, MissingAndDamagedFilesGiveNone) {
    EXPECT_FALSE(Particles::create("Particle/none.plist"));
    EXPECT_FALSE(make({}, "none.png"));
    EXPECT_FALSE(make({{"maxParticles", 0}}));
    put("Particle/test.plist", "<plist><dict><key>maxParticles");
    EXPECT_FALSE(Particles::create("Particle/test.plist"));
    Particles* odd = scene->add(make({{"maxParticles", 1e9}, {"particleLifespan", -1}, {"duration", 1e300}}));
    frame(0);
    frame(1);
    EXPECT_EQ(odd->count(), 0);
}

}  // namespace
