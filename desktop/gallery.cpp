// Everything that the engine can draw and the window kit is made of, on a few pages, for the eye:
// `./play --script tests/play/gallery.play`.
#include "Classes/Common/Alert.h"
#include "Classes/Common/AnimatedLabel.h"
#include "Classes/Common/Fight/CharacterProfileLayer.h"
#include "Classes/Common/LoadingLayer.h"
#include "Classes/Common/PageLinks.h"
#include "Classes/Common/Screens.h"
#include "Classes/Common/SmallActions.h"
#include "Classes/Common/Story/SpeechPopup.h"
#include "Classes/Common/Widgets.h"
#include "Classes/Intro/NicknameRegisterPopup.h"
#include "Classes/Intro/SMSAgreePopup.h"
#include "Classes/Model/World/Monster.h"
#include "desktop/script.h"
#include "engine/base/text.h"
#include "engine/draw/particles.h"
#include "engine/draw/render_texture.h"
#include "engine/draw/shape.h"
#include "engine/draw/skeleton.h"
#include "engine/ui/editbox.h"

namespace {

constexpr Color ink{43, 42, 76}, paper{255, 244, 220}, sky{79, 157, 224}, leaf{95, 183, 96},
    berry{229, 98, 94};

Label* caption(std::string_view text) { return Label::create(text, {.size = 14, .color = ink}); }

// A page with a ground; things are set in rows, each with what it shows below.
class Page : public Layer {
public:
    static Page* create() { return make<Page>(); }
    bool init() {
        if (!Layer::init()) return false;
        add(ColorLayer::create(paper));
        return true;
    }
    template<class T> T* show(T* thing, const char* name, const Place& place = {}) {
        constexpr float column = 100, row = 120;
        Point at{column * (0.5f + static_cast<float>(count % 8)),
                 480 - row * (0.45f + static_cast<float>(count / 8))};
        ++count;
        add(caption(name), {.at = at - Point{0, 50}});
        Place there = place;
        there.at = at;
        return add(thing, there);
    }

private:
    int count = 0;
};

Sprite* picture(const char* frame, float size = 80) {
    Sprite* sprite = Sprite::frame(frame);
    if (sprite) sprite->setScale(size / std::max(sprite->width(), sprite->height()));
    return sprite;
}

Scene* pictures() {
    Page* page = Page::create();
    page->show(picture("gallery/fire"), "a picture");
    page->show(picture("gallery/fire"), "flipped")->setFlip(true, false);
    page->show(picture("gallery/fire"), "turned", {.rotation = 30});
    page->show(picture("gallery/fire"), "skewed")->setSkew(20, 0);
    page->show(picture("gallery/fire"), "tinted")->setColor({120, 180, 255});
    page->show(picture("gallery/fire"), "half seen", {.opacity = 128});
    page->show(picture("gallery/water"), "black")->setColor(black);
    page->show(Sprite::file("main.jpg"), "a file", {.scale = 0.1f});

    page->show(NineSlice::frame("gallery/panel", {}, {90, 60}), "nine slices");
    page->show(NineSlice::frame("gallery/panel", {}, {40, 80}), "narrow");
    page->show(NineSlice::frame("gallery/panel", {}, {90.5f, 30.25f}), "odd sizes");
    page->show(GradientLayer::create(sky, berry, {0, -1}, {80, 60}), "a gradient")->setPositionIsAnchor(true);
    page->show(Shape::create()->polygon({{-30, -30}, {30, -30}, {0, 30}}, leaf, 3, ink), "a polygon");
    page->show(Shape::create()->line({-35, -20}, {35, 20}, 4, berry), "a line");
    Node* group = page->show(Node::create(), "fades together", {.opacity = 110});
    group->setCascadeOpacity(true);
    group->add(picture("gallery/house", 70));
    group->add(picture("gallery/coin", 30), {.at = {20, -20}});
    page->show(picture("gallery/coin", 40), "in front", {.z = 2147483647});

    auto onDark = [&](Node* thing, const char* name) {
        Node* ground = Node::create();
        ground->add(NineSlice::frame("gallery/panel", {}, {88, 70}))->setColor({90, 90, 130});
        ground->add(thing);
        page->show(ground, name);
    };
    Sprite* light = picture("gallery/spark_1");
    light->setBlend(Blend::Add);
    onDark(light, "adds light");
    Shape* brighter = Shape::create()->rectangle({-25, -20, 50, 40}, white);
    brighter->setBlend(Blend::Brighten);
    onDark(brighter, "brightens");
    Node* clip = page->show(ClipNode::create({60, 40}), "clipped", {.anchor = {0.5f, 0.5f}, .scale = 1.3f});
    clip->add(picture("gallery/fire"), {.at = {30, 20}});
    MaskNode* mask = page->show(MaskNode::create(picture("gallery/egg", 70)), "masked");
    mask->setAlphaThreshold(0.5f);
    mask->add(picture("gallery/fire", 90));
    RenderTexture* drawn = RenderTexture::create({90, 70});
    drawn->paint([](Renderer& renderer) {
        for (float x : {20.0f, 45.0f, 70.0f}) {
            Sprite* coin = picture("gallery/coin", 36);
            coin->setPosition({x, 35});
            coin->visit(renderer, {}, {});
        }
    });
    page->show(drawn, "drawn by us")->setFlip(false, true);
    ProgressBar* bar = page->show(ProgressBar::frame("gallery/bar"), "60 of 100", {.scale = 0.45f});
    bar->setPercentage(60);
    ProgressBar* round = page->show(ProgressBar::frame("gallery/round", ProgressBar::Clockwise), "round");
    round->setPercentage(70);
    page->show(picture("gallery/fire"), "half turned")->setTurn(60);
    Sprite* outlined = page->show(Sprite::frame("gallery/egg"), "outlined", {.scale = 0.6f});
    outlined->add(outlined->createStroke(5, ink), {.at = outlined->getContentSize().middle(), .z = -1});
    return Scene::of(page);
}

Scene* texts() {
    Page* page = Page::create();
    float y = 455;
    for (float size : {12.0f, 16.0f, 20.0f, 28.0f}) {
        page->add(Label::create("Dragons sleep in warm nests.", {.size = size, .color = ink}),
                  {.at = {20, y}, .anchor = {0, 0.5f}});
        page->add(Label::create("Żółte jajo śpi.", {.size = size, .bold = true, .color = berry}),
                  {.at = {430, y}, .anchor = {0, 0.5f}});
        y -= size + 14;
    }
    for (const char* text :
         {"용이 따뜻한 둥지에서 자요.", "ドラゴンは巣で眠ります。", "龍在溫暖的巢裡睡覺。"}) {
        page->add(Label::create(text, {.size = 22, .color = ink}), {.at = {20, y}, .anchor = {0, 0.5f}});
        page->add(Label::create(text, {.size = 22, .bold = true, .outline = 2, .outlineColor = ink}),
                  {.at = {430, y}, .anchor = {0, 0.5f}});
        y -= 34;
    }
    const char* story =
        "A long text wraps at the width of its box, and stands to the left, in the middle or to the right.";
    float x = 20;
    for (Align align : {Align::Left, Align::Center, Align::Right}) {
        page->add(Shape::create()->rectangle({0, 0, 240, 96}, white, 1, sky), {.at = {x, 90}});
        page->add(Label::create(story, {.size = 16,
                                        .color = ink,
                                        .box = {240, 96},
                                        .align = align,
                                        .vertical = VerticalAlign::Center}),
                  {.at = {x, 90}, .anchor = {0, 0}});
        x += 255;
    }
    page->add(PictureLabel::create("12,450", "fonts/shop_money.fnt"), {.at = {80, 50}});
    page->add(PictureLabel::create("Lv.12", "fonts/level.fnt"), {.at = {220, 50}});
    page->add(PictureLabel::create("-305", "fonts/impact.fnt"), {.at = {380, 45}, .scale = 0.45f});
    page->add(AnimatedLabel::create("typed out, character by character", {.size = 18, .color = ink}, 0, 0.03),
              {.at = {620, 50}});
    return Scene::of(page);
}

Scene* motion() {
    Page* page = Page::create();
    auto figure = [&](const char* name, const char* animation, float x) {
        std::string file = std::string("gallery/") + name;
        Skeleton* body = page->add(Skeleton::create(file + ".json", file + ".atlas", 0.6f), {.at = {x, 320}});
        if (body) body->play(0, animation, true);
        page->add(caption(animation), {.at = {x, 255}});
        return body;
    };
    figure("dragon", "wait", 90);
    if (auto hit = figure("dragon", "att", 260)) hit->setScaleX(-1);
    if (auto tinted = figure("monster", "wait", 430)) tinted->setColor({255, 170, 170});
    page->add(ColorLayer::create({58, 55, 102}, {290, 200}), {.at = {500, 270}});
    for (int i = 0;
         const char* file : {"Particle/flame.plist", "Particle/flower.plist", "Particle/aura.plist"}) {
        page->add(Particles::create(file), {.at = {560.0f + 90 * static_cast<float>(i++), 320}});
    }
    struct Easing {
        const char* name;
        TimedPtr (*ease)(TimedPtr);
    };
    const Easing easings[] = {{"sine", easeSineInOut},
                              {"exponential", easeExponentialOut},
                              {"back", easeBackOut},
                              {"bounce", easeBounceOut}};
    for (float y = 230; const Easing& easing : easings) {
        page->add(caption(easing.name), {.at = {20, y}, .anchor = {0, 0.5f}});
        page->add(Shape::create()->line({120, 0}, {500, 0}, 1, sky), {.at = {0, y}});
        Sprite* coin = page->add(picture("gallery/coin", 30), {.at = {120, y}});
        coin->run(forever(easing.ease(moveTo(1.5, {500, y})), wait(0.5), place({120, y})));
        y -= 36;
    }
    page->add(picture("gallery/spark_1"), {.at = {600, 200}})
        ->run(forever(animate("gallery/spark_%d", 1, 3, 0.2)));
    page->add(picture("gallery/round", 60), {.at = {700, 200}})->run(forever(turnTo(2, 0, 360)));
    page->add(picture("gallery/egg", 60), {.at = {600, 120}})->run(forever(Shake::create(1, 6)));
    page->add(picture("gallery/slime", 60), {.at = {700, 100}})->run(forever(jumpBy(1, {0, 0}, 40, 2)));
    float x = 60;
    for (auto fill : {ProgressBar::FromLeft, ProgressBar::FromRight, ProgressBar::FromMiddleSideways}) {
        page->add(ProgressBar::frame("gallery/long", fill), {.at = {x + 60, 40}, .scale = 0.5f})
            ->run(forever(progressTo(2, 0, 100), wait(0.3)));
        x += 180;
    }
    return Scene::of(page);
}

Scene* lists() {
    Page* page = Page::create();
    TableView* rows = page->add(
        TableView::create(
            {300, 300},
            {.count = [] { return 40; },
             .size = {0, 60},
             .cell =
                 [](Node* cell, int index) {
                     cell->add(NineSlice::frame("gallery/panel", {}, {290, 54}), {.at = {150, 30}});
                     cell->add(picture("gallery/egg", 44), {.at = {40, 30}});
                     cell->add(Label::create(format("Row %d", index + 1), {.color = ink}), {.at = {110, 30}});
                     cell->add(Menu::of(MenuItemRounded::create("Hatch", ButtonColor::Go)),
                               {.at = {215, 30}});
                 }}),
        {.at = {30, 150}});
    page->add(TableScrollBar::create(NineSlice::frame("gallery/panel"), rows), {.at = {340, 300}});
    page->add(TableView::create({400, 90}, {.count = [] { return 40; },
                                            .size = {80, 0},
                                            .cell =
                                                [](Node* cell, int) {
                                                    cell->add(picture("gallery/fire", 70), {.at = {40, 45}});
                                                },
                                            .direction = Scroll::Horizontal,
                                            .inset = 10}),
              {.at = {370, 360}});
    auto field = [&](const char* hint, Point at, EditOptions options) {
        options.placeholder = hint;
        EditBox* box = EditBox::create({260, 40}, NineSlice::frame("gallery/panel"), std::move(options));
        return page->add(box, {.at = at});
    };
    field("your name", {530, 290}, {.longest = 12})->setText("Mina");
    field("a password", {530, 240}, {.hidden = true, .sensitive = true})->setText("secret");
    field("a number", {530, 190}, {.keyboard = KeyboardType::Number});
    MenuToggle* toggle = MenuToggle::of(picture("gallery/coin_off", 48), picture("gallery/coin", 48));
    toggle->setOn(true);
    page->add(Menu::of(toggle, MenuToggle::of(picture("gallery/coin_off", 48), picture("gallery/coin", 48))),
              {.at = {730, 240}});
    Menu* row = Menu::of();
    for (auto color :
         {ButtonColor::Go, ButtonColor::Blue, ButtonColor::Cancel, ButtonColor::Red, ButtonColor::Style5})
        row->add(MenuItemRounded::create("Button", color));
    row->alignRow();
    page->add(row, {.at = {400, 80}});
    return Scene::of(page);
}

Layer* ground() {
    Layer* layer = Layer::create();
    layer->add(Sprite::file("main.jpg"), {.at = {400, 240}});
    return layer;
}

// Each kind of window, smaller than it is.
Scene* windows() {
    Layer* layer = ground();
    struct Kind {
        PopupType type;
        Color color;
        const char* title;
    };
    float x = 105;
    for (const Kind& kind : {Kind{PopupType::Plain, orange, "Plain"},
                             {PopupType::ThinTitle, sky, "Thin title"},
                             {PopupType::ThickTitle, berry, "Thick title"},
                             {PopupType::Main, {232, 166, 70}, "Main"}}) {
        Popup* window = Popup::create(kind.type, Director::designSize, kind.color);
        window->setContentSize({240, 150});
        Label* title = Label::create(kind.title, {.bold = true, .outline = 2, .outlineColor = ink});
        bool hasRoom = kind.type == PopupType::ThickTitle || kind.type == PopupType::Main;
        if (hasRoom) window->setTitleNode(title);
        else window->add(title, {.at = {120, 95}});
        window->add(Menu::of(button("ok", nullptr)), {.at = {120, 40}});
        layer->add(window, {.at = {x, 405}, .scale = 0.75f});
        x += 197;
    }
    Alert* question = Alert::create("A message box", "Shall the egg have a name?");
    question->setMenuItems(button("ok", nullptr), button("cancel", nullptr, ButtonColor::Cancel));
    layer->add(question, {.at = {205, 257}, .scale = 0.75f});
    layer->add(ExitPopup::create(), {.at = {595, 268}, .scale = 0.65f});
    layer->add(ParvolenAlertPopup::create("From the maker", "There is news."),
               {.at = {205, 90}, .scale = 0.65f});
    layer->add(NicknameRegisterPopup::create(), {.at = {595, 98}, .scale = 0.6f});
    return Scene::of(layer);
}

// The window that fills the screen, with the small pieces that windows are made of.
Scene* pieces() {
    Layer* layer = ground();
    Popup2* window = Popup2::create(1);
    ExpBar* experience = window->add(ExpBar::create(), {.at = {200, 380}, .scale = 1.5f});
    experience->setExp(150, 200);
    window->add(AmountControl::create(nullptr, {}), {.at = {500, 380}});
    window->add(PageLinks::create(14, 4, [](int) {}), {.at = {400, 150}});
    window->add(levelBadge(12), {.at = {650, 380}});
    std::string name = "A dragon with a name that is too long";
    window->add(Label::create(cutToWidth(name, 250, 20), {.color = ink}), {.at = {200, 310}});
    window->add(fitted(name, {.color = ink}, 250), {.at = {550, 310}});
    for (float x = 130; const char* label : {"Outlined", "Buttons"}) {
        window->add(Menu::of(MenuItemRounded::create(label, ButtonColor::Blue, nullptr, 2, ink)),
                    {.at = {x, 90}});
        x += 140;
    }
    window->add(CharacterProfileLayer::create(CharacterProfileLayer::Boss, *Monster::create(), true),
                {.at = {190, -205}});
    window->show(layer, false);
    layer->add(LoadingLayer::create(), {.z = Popup::z});
    return Scene::of(layer);
}

// What leads a player: a scroll, a lit place and somebody who speaks.
Scene* guides() {
    Layer* layer = ground();
    layer->add(picture("gallery/egg", 90), {.at = {670, 300}});
    layer->add(FocusLayer::create({670, 300}, {110, 110}));
    layer->add(ParchmentPaper::create(0.5), {.at = {150, 320}, .scale = 0.5f})->open();
    layer->add(SpeechPopup::create({2, "Hello! I am the one who says things in stories."}));
    return Scene::of(layer);
}

const Screen screens[] = {{"Gallery pictures", pictures}, {"Gallery texts", texts},
                          {"Gallery motion", motion},     {"Gallery lists", lists},
                          {"Gallery windows", windows},   {"Gallery pieces", pieces},
                          {"Gallery guides", guides}};

}  // namespace
