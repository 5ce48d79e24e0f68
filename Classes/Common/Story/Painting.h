#pragma once

#include "engine/ui/menu.h"

#include <string>
#include <vector>

// Pictures that tell a story by themselves: the view wanders over a large page, or one page gives way to the
// next, and captions come and go. A button ends it early.
class Painting : public Layer {
public:
    // Where the view goes next.
    struct Shot {
        double rest, seconds;  // it stays where it is, and then is on its way
        Point to;              // the page's upper left corner
        Point scale{1, 1};
        std::vector<std::string> captions = {};  // that appear there, a second after each other
        const char* page = nullptr;              // a new one appears
    };
    struct Script {
        const char* page;  // a file, or a frame of a sheet
        Point at;
        float scale = 1;
        std::vector<Shot> shots;
        double lasts;
        std::function<Node*(const std::string& name)> caption = {};  // on the page
        double captionStays = 0;
        const char* skip = "intro/skip";
        std::function<void()> then = {};
    };

    static Painting* create(Script script) { return make<Painting>(std::move(script)); }
    bool init(Script script);

    void skip();  // goes on, once
    Node* getPage() const { return page; }

private:
    void open(const char* picture, Point at, float scale);
    void show(size_t shot);
    void addCaptions(const std::vector<std::string>& names);

    Script script;
    Ref<Node> page;
    Ref<Menu> button;
};
