#include "assets/painter/drawing.h"

#include "assets/painter/colours.h"
#include "assets/painter/complaints.h"
#include "assets/painter/files.h"
#include "assets/painter/letters.h"

#include <algorithm>
#include <cmath>
#include <librsvg/rsvg.h>

namespace {

struct Box {
    double x, y, width, height;
    double letters = 0;  // the size of writing that suits the frame around it; 0: there is none

    double middleX() const { return x + width / 2; }
    double middleY() const { return y + height / 2; }
};

enum class Side { None, Left, Right, Top, Bottom };

struct Layer {
    std::string name;  // of the template or named picture, or the letters
    bool isCaption = false;
    Tones tones{"#e8a646", "#f8cb7c", "#b5742a"};
    bool isColoured = false;
    double width = 0, height = 0, share = 1;  // no size: as the room gives
    double atX = NAN, atY = NAN;
    Side side = Side::None;
    bool flip = false, stretch = false, grey = false;
    double turn = 0, faded = 1;
    std::string shape;                                          // the colour of a filled outline
    std::string tint;                                           // the light that falls on it
    std::vector<std::pair<std::string, std::string>> exchange;  // colours of the template for others
    double letterSize = 0;
    bool plain = false, thin = false;
    std::string outline = "#2b2a4c";
    bool covers() const { return name.starts_with("grounds/"); }  // its place, whatever shape that has
    std::string part;  // what it is of a figure, and where it hangs: "arm" or "arm,120,80"
};

bool setColour(std::string_view text, std::string& to) {
    std::string found = colour(text);
    if (!found.empty()) to = found;
    return !found.empty();
}

bool setOption(Layer& layer, const std::string& word) {
    static const std::map<std::string_view, Side> sides{
        {"left", Side::Left}, {"right", Side::Right}, {"top", Side::Top}, {"bottom", Side::Bottom}};
    static const std::map<std::string_view, bool Layer::*> switches{{"flip", &Layer::flip},
                                                                    {"stretch", &Layer::stretch},
                                                                    {"grey", &Layer::grey},
                                                                    {"plain", &Layer::plain},
                                                                    {"thin", &Layer::thin}};
    std::string_view value;
    double percent = 0;
    if (auto tones = tonesOf(word)) return layer.tones = *tones, layer.isColoured = true;
    if (auto side = sides.find(word); side != sides.end()) return layer.side = side->second, true;
    if (auto which = switches.find(word); which != switches.end()) return layer.*which->second = true;
    if (option(word, "main", value)) return layer.isColoured = setColour(value, layer.tones.main);
    if (option(word, "light", value)) return setColour(value, layer.tones.light);
    if (option(word, "dark", value)) return setColour(value, layer.tones.dark);
    if (option(word, "shape", value)) return setColour(value, layer.shape);
    if (option(word, "tint", value)) return setColour(value, layer.tint);
    if (option(word, "outline", value)) return setColour(value, layer.outline);
    if (option(word, "turn", value)) return number(value, layer.turn);
    if (option(word, "faded", value)) return number(value, layer.faded);
    if (option(word, "size", value)) return number(value, layer.letterSize);
    if (option(word, "part", value)) return layer.part = value, true;
    if (word[0] == '@') return pair(std::string_view(word).substr(1), ',', layer.atX, layer.atY);
    if (word.back() == '%' && number(std::string_view(word).substr(0, word.size() - 1), percent))
        return layer.share = percent / 100, true;
    if (size_t middle = word.find('>'); word[0] == '#' && middle != std::string::npos) {
        std::string to;
        if (!setColour(std::string_view(word).substr(middle + 1), to)) return false;
        return layer.exchange.emplace_back(word.substr(0, middle), to), true;
    }
    return pair(word, 'x', layer.width, layer.height);
}

// A template of the look, with what its first comment says about its use.
struct Template {
    double width = 0, height = 0;
    double cap = 0;     // of one that stretches: how much of each border keeps its size
    double border = 0;  // what such a frame takes of the room
    double writing = 0.5;

    explicit Template(std::string_view text) {
        size_t box = text.find("viewBox=\"0 0 ");
        if (box == std::string_view::npos) return;
        text.remove_prefix(box + 13);
        std::vector<std::string> size = split(text.substr(0, text.find('"')), ' ');
        if (size.size() == 2) width = std::stod(size[0]), height = std::stod(size[1]);
        cap = after(text, "nine-slice, cap ", 0);
        border = after(text, "goes inside, ", cap / 2);
        writing = after(text, "centred at ", 50) / 100;
    }

private:
    static double after(std::string_view text, std::string_view words, double none) {
        size_t at = text.find(words);
        return at == std::string_view::npos ? none : std::atof(text.data() + at + words.size());
    }
};

void recolour(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size())
        text.replace(at, from.size(), to);
}

// A figure's template is cut into parts by its comments: all lines after <!-- part wing 120,145 on body -->
// belong to the wing, which turns about that point and hangs on the body.
struct Cut {
    std::string name = "body", on;
    double x = NAN, y = NAN;
    std::string text;  // the template without the other parts
};

std::vector<Cut> cutApart(const std::string& text) {
    std::vector<Cut> cuts;
    std::string head, foot;
    for (const std::string& line : split(text, '\n')) {
        if (line.starts_with("<!-- part ")) {
            std::vector<std::string> words = split(line, ' ');
            Cut cut;
            cut.name = words[2];
            if (words.size() > 3) pair(words[3], ',', cut.x, cut.y);
            if (words.size() > 5 && words[4] == "on") cut.on = words[5];
            cuts.push_back(cut);
        } else if (line.starts_with("</g>") || line.starts_with("</svg>")) {
            foot += line + "\n";
        } else if (line.starts_with("<svg") || (cuts.empty() && !line.ends_with("/>"))) {
            head += line + "\n";
        } else {
            if (cuts.empty()) cuts.emplace_back();
            cuts.back().text += line + "\n";
        }
    }
    for (Cut& cut : cuts) cut.text = head + cut.text + foot;
    return cuts;
}

// Draws a picture, or goes through its parts: `meet` is told of each and answers whether to draw it.
class Brush {
public:
    std::function<bool(const Part&)> meet;

    Brush(cairo_t* to, const Look& look, const Texts& texts, const std::string& where) :
        to(to),
        look(look),
        texts(texts),
        where(where) {}

    void picture(const Line& line, Box room) {
        Box whole = room;
        for (const Layer& layer : layersOf(line)) {
            if (!layer.isCaption) withEffects(layer, [&] { room = picture(layer, room, whole); });
            else if (!meet || meet(partOf(layer, room))) withEffects(layer, [&] { caption(layer, room); });
        }
    }

private:
    std::vector<Layer> layersOf(const Line& line) {
        std::vector<Layer> layers;
        for (size_t i = 2; i < line.words.size(); ++i) {
            const std::string& word = line.words[i];
            std::string_view key;
            if (word[0] == '"') layers.push_back({word.substr(1, word.size() - 2), true});
            else if (option(word, "text", key)) layers.push_back({texts(std::string(key)), true});
            else if (word.find('/') != std::string::npos) layers.push_back({word});
            else if (layers.empty() || !setOption(layers.back(), word))
                complain(line.where, "what does \"" + word + "\" mean?");
        }
        return layers;
    }

    // Runs `draw` and then changes what it drew as the layer asks.
    template<typename Draw> void withEffects(const Layer& layer, Draw draw) {
        if (!layer.grey && layer.shape.empty() && layer.tint.empty() && layer.faded == 1) return draw();
        cairo_push_group(to);
        draw();
        cairo_pattern_t* drawn = cairo_pop_group(to);
        cairo_surface_t* surface = nullptr;
        cairo_pattern_get_surface(drawn, &surface);
        if (layer.grey) eachPixel(surface, withoutColour);
        if (!layer.tint.empty()) {
            Rgb light = rgb(layer.tint);
            eachPixel(surface, [&](uint32_t pixel) { return litBy(light, pixel); });
        }
        if (layer.shape.empty()) {
            cairo_set_source(to, drawn);
            cairo_paint_with_alpha(to, layer.faded);
        } else {
            Rgb fill = rgb(layer.shape);
            cairo_set_source_rgba(to, fill.red, fill.green, fill.blue, layer.faded);
            cairo_mask(to, drawn);
        }
        cairo_pattern_destroy(drawn);
    }

    static uint32_t withoutColour(uint32_t pixel) {
        uint32_t alpha = pixel >> 24, red = pixel >> 16 & 255, green = pixel >> 8 & 255, blue = pixel & 255;
        uint32_t tone = (red * 77 + green * 150 + blue * 29) >> 8;
        return alpha << 24 | tone << 16 | tone << 8 | tone;
    }

    static uint32_t litBy(const Rgb& light, uint32_t pixel) {
        auto part = [&](int shift, double much) {
            return static_cast<uint32_t>((pixel >> shift & 255) * much) << shift;
        };
        return (pixel & 0xff000000) | part(16, light.red) | part(8, light.green) | part(0, light.blue);
    }

    template<typename Change> static void eachPixel(cairo_surface_t* surface, Change change) {
        cairo_surface_flush(surface);
        auto* pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface));
        size_t count = static_cast<size_t>(cairo_image_surface_get_stride(surface)) / 4 *
                       static_cast<size_t>(cairo_image_surface_get_height(surface));
        std::transform(pixels, pixels + count, pixels, change);
        cairo_surface_mark_dirty(surface);
    }

    // Draws a template or named picture and answers with the room that is left to what follows.
    Box picture(const Layer& layer, Box room, const Box& whole) {
        std::optional<Line> named = look.named(layer.name);
        const std::string* text = named ? nullptr : look.templateText(layer.name);
        if (!named && !text) return complain(where, "there is no " + layer.name), room;

        Template shape(text ? *text : "");
        if (named) pair(named->words[1], 'x', shape.width, shape.height);
        Box box = place(layer, shape, room, whole);
        cairo_save(to);
        if (layer.covers()) {  // more than its place
            double width = layer.width > 0 ? layer.width : room.width,
                   height = layer.height > 0 ? layer.height : room.height;
            cairo_rectangle(to, box.middleX() - width / 2, box.middleY() - height / 2, width, height);
            cairo_clip(to);
        }
        cairo_translate(to, box.middleX(), box.middleY());
        cairo_rotate(to, layer.turn * M_PI / 180);
        cairo_scale(to, layer.flip ? -1 : 1, 1);
        cairo_translate(to, -box.width / 2, -box.height / 2);
        if (named) {
            cairo_scale(to, box.width / shape.width, box.height / shape.height);
            picture(*named, {0, 0, shape.width, shape.height});
        } else {
            std::string painted = *text;
            recolour(painted, "{main}", layer.tones.main);
            recolour(painted, "{light}", layer.tones.light);
            recolour(painted, "{dark}", layer.tones.dark);
            for (const auto& [from, other] : layer.exchange) recolour(painted, from, other);
            if (meet) drawParts(layer, painted, shape, box);
            else draw(painted, shape, box.width, box.height);
        }
        cairo_restore(to);
        return roomAfter(layer, shape, box, room);
    }

    Part partOf(const Layer& layer, const Box& box) {
        std::vector<std::string> words = split(layer.part.empty() ? "body" : layer.part, ',');
        Part part{words[0], "", box.middleX(), box.middleY(), {}};
        cairo_user_to_device(to, &part.x, &part.y);
        if (words.size() == 3) number(words[1], part.x), number(words[2], part.y);
        return part;
    }

    void drawParts(const Layer& layer, const std::string& text, const Template& shape, const Box& box) {
        if (!layer.part.empty()) {
            if (meet(partOf(layer, {0, 0, box.width, box.height}))) draw(text, shape, box.width, box.height);
            return;
        }
        for (const Cut& cut : cutApart(text)) {
            Part part{cut.name,
                      cut.on,
                      std::isnan(cut.x) ? shape.width / 2 : cut.x,
                      std::isnan(cut.y) ? shape.height * 0.93 : cut.y,
                      {}};
            part.x *= box.width / shape.width, part.y *= box.height / shape.height;
            cairo_user_to_device(to, &part.x, &part.y);
            if (meet(part)) draw(cut.text, shape, box.width, box.height);
        }
    }

    static Box place(const Layer& layer, const Template& shape, const Box& room, const Box& whole) {
        double width = layer.width > 0 ? layer.width : room.width * layer.share;
        double height = layer.height > 0 ? layer.height : room.height * layer.share;
        if (shape.cap == 0 && !layer.stretch) {
            double x = width / shape.width, y = height / shape.height;
            double scale = layer.covers() ? std::max(x, y) : std::min(x, y);
            width = shape.width * scale, height = shape.height * scale;
        }
        double x = room.middleX() - width / 2, y = room.middleY() - height / 2;
        if (layer.side == Side::Left) x = room.x;
        if (layer.side == Side::Right) x = room.x + room.width - width;
        if (layer.side == Side::Top) y = room.y;
        if (layer.side == Side::Bottom) y = room.y + room.height - height;
        if (!std::isnan(layer.atX)) {
            x = (layer.atX < 0 ? whole.x + whole.width : whole.x) + layer.atX - width / 2;
            y = (layer.atY < 0 ? whole.y + whole.height : whole.y) + layer.atY - height / 2;
        }
        return {x, y, width, height};
    }

    static Box roomAfter(const Layer& layer, const Template& shape, const Box& box, const Box& room) {
        constexpr double gap = 4;
        Box rest = room;
        if (shape.cap > 0 && layer.side == Side::None) {
            double border = shape.border * capScale(shape, box.width, box.height);
            rest = {box.x + border, box.y, box.width - 2 * border, box.height - 2 * border,
                    std::min(box.height * 0.46, 24.0)};
            rest.y += box.height * shape.writing - rest.height / 2;
        }
        if (layer.side == Side::Left) rest.x = box.x + box.width + gap;
        if (layer.side == Side::Left || layer.side == Side::Right) rest.width -= box.width + gap;
        if (layer.side == Side::Top) rest.y = box.y + box.height + gap;
        if (layer.side == Side::Top || layer.side == Side::Bottom) rest.height -= box.height + gap;
        return rest;
    }

    // Borders shrink where a frame is too small for them; two pixels in the middle are left to stretch.
    static double capScale(const Template& shape, double width, double height) {
        return std::min({1.0, (width - 2) / 2 / shape.cap, (height - 2) / 2 / shape.cap});
    }

    void draw(const std::string& text, const Template& shape, double width, double height) {
        GError* error = nullptr;
        RsvgHandle* handle =
            rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()), text.size(), &error);
        if (!handle) {
            complain(where, error->message);
            return g_error_free(error);
        }
        if (shape.cap == 0) drawPart(handle, shape, {0, 0, shape.width, shape.height}, {0, 0, width, height});
        else drawStretched(handle, shape, width, height);
        g_object_unref(handle);
    }

    void drawStretched(RsvgHandle* handle, const Template& shape, double width, double height) {
        double cap = std::round(shape.cap * capScale(shape, width, height));
        double fromX[] = {0, shape.cap, shape.width - shape.cap, shape.width},
               toX[] = {0, cap, width - cap, width};
        double fromY[] = {0, shape.cap, shape.height - shape.cap, shape.height},
               toY[] = {0, cap, height - cap, height};
        for (int row = 0; row < 3; ++row)
            for (int column = 0; column < 3; ++column)
                drawPart(handle, shape,
                         {fromX[column], fromY[row], fromX[column + 1] - fromX[column],
                          fromY[row + 1] - fromY[row]},
                         {toX[column], toY[row], toX[column + 1] - toX[column], toY[row + 1] - toY[row]});
    }

    void drawPart(RsvgHandle* handle, const Template& shape, Box from, Box into) {
        cairo_save(to);
        if (shape.cap > 0) {  // soft edges would let the ground shine through between the parts
            cairo_set_antialias(to, CAIRO_ANTIALIAS_NONE);
            cairo_rectangle(to, into.x, into.y, into.width, into.height);
            cairo_clip(to);
            cairo_set_antialias(to, CAIRO_ANTIALIAS_DEFAULT);
        }
        cairo_translate(to, into.x, into.y);
        cairo_scale(to, into.width / from.width, into.height / from.height);
        cairo_translate(to, -from.x, -from.y);
        RsvgRectangle all{0, 0, shape.width, shape.height};
        rsvg_handle_render_document(handle, to, &all, nullptr);
        cairo_restore(to);
    }

    static double widest(const std::vector<std::string>& lines, letters::Weight weight) {
        double most = 0.01;
        for (const std::string& line : lines) most = std::max(most, letters::width(line, 1, weight));
        return most;
    }

    void caption(const Layer& layer, const Box& room) {
        auto weight = layer.thin ? letters::Regular : letters::Bold;
        constexpr double pitch = 1.15;
        std::vector<std::string> lines = split(layer.name, '\n');
        double size = layer.letterSize, count = 1 + pitch * static_cast<double>(lines.size() - 1);
        if (size == 0)
            size = room.letters > 0 ? std::min(room.letters, room.height * 0.95 / count)
                                    : room.height * 0.76 / count;
        double border = layer.plain ? 0 : std::clamp(size * 0.1, 1.5, 4.5), free = room.width - 2 * border;
        if (widest(lines, weight) * size > free) {  // in more lines if there is room for them, else smaller
            std::vector<std::string> broken = letters::broken(layer.name, free / size, weight);
            if ((1 + pitch * static_cast<double>(broken.size() - 1)) * size <= room.height) lines = broken;
            size = std::min(size, free / widest(lines, weight));
        }

        double x = room.middleX(), y = room.middleY();
        if (!std::isnan(layer.atX)) x = layer.atX, y = layer.atY;
        cairo_save(to);
        cairo_translate(to, x, y);
        cairo_rotate(to, layer.turn * M_PI / 180);
        cairo_new_path(to);
        double base = (letters::capitalHeight - pitch * static_cast<double>(lines.size() - 1)) * size / 2;
        for (const std::string& line : lines) {
            double width = letters::width(line, size, weight);
            double left = layer.side == Side::Left  ? -room.width / 2 + border
                        : layer.side == Side::Right ? room.width / 2 - border - width
                                                    : -width / 2;
            letters::path(to, line, left, base, size, weight);
            base += pitch * size;
        }
        if (!layer.plain) {
            set(layer.outline);
            cairo_set_line_width(to, border * 2);
            cairo_set_line_join(to, CAIRO_LINE_JOIN_ROUND);
            cairo_stroke_preserve(to);
        }
        set(layer.isColoured ? layer.tones.main : layer.plain ? "#2b2a4c" : "#ffffff");
        cairo_fill_preserve(to);
        if (layer.isColoured && !layer.plain && lines.size() == 1) {  // light falls on the upper half
            cairo_clip(to);
            cairo_rectangle(to, -room.width, -room.height, 2 * room.width, room.height - size * 0.02);
            set(layer.tones.light);
            cairo_fill(to);
        }
        cairo_new_path(to);
        cairo_restore(to);
    }

    void set(const std::string& hex) {
        Rgb value = rgb(hex);
        cairo_set_source_rgb(to, value.red, value.green, value.blue);
    }

    cairo_t* to;
    const Look& look;
    const Texts& texts;
    const std::string& where;
};

}  // namespace

Look::Look(const std::filesystem::path& assets) {
    for (const auto& entry : std::filesystem::recursive_directory_iterator(assets / "look")) {
        if (entry.path().extension() != ".svg") continue;
        std::string name = entry.path().parent_path().filename() / entry.path().stem();
        templates[name] = readFile(entry.path()).value_or("");
        Digest digest;
        digest.add(templates[name]);
        digests[name] = digest.text();
    }
    for (Line& line : readManifest(assets / "looks.txt", "assets/looks.txt")) {
        double width = 0, height = 0;
        if (line.words.size() < 3 || !pair(line.words[1], 'x', width, height))
            complain(line.where, "a name, a size like 64x64 and what it is made of are wanted");
        else looks[line.words[0]] = std::move(line);
    }
}

const std::string* Look::templateText(const std::string& name) const {
    auto found = templates.find(name);
    return found == templates.end() ? nullptr : &found->second;
}

std::optional<Line> Look::named(const std::string& name) const {
    size_t colon = name.find(':');
    auto found = looks.find(name.substr(0, colon));
    if (found == looks.end()) return std::nullopt;
    Line line = found->second;
    for (std::string& word : line.words)
        if (size_t star = word.find('*'); star != std::string::npos && colon != std::string::npos)
            word.replace(star, 1, name.substr(colon + 1));
    return line;
}

std::string Look::digest(const Line& picture) const {
    Digest digest;
    digest.add(picture.text);
    for (size_t i = 2; i < picture.words.size(); ++i) {
        if (auto found = digests.find(picture.words[i]); found != digests.end()) digest.add(found->second);
        if (std::optional<Line> line = named(picture.words[i])) digest.add(this->digest(*line));
    }
    return digest.text();
}

namespace {

// Opens a picture of the line's size and has it drawn on.
template<typename Draw> Image canvas(const Line& line, Draw draw) {
    double width = 0, height = 0;
    if (line.words.size() < 2 || !pair(line.words[1], 'x', width, height) || width < 1 || height < 1) {
        complain(line.where, "a name, a size like 64x64 and what it is made of are wanted");
        return {};
    }
    Image image(static_cast<int>(width), static_cast<int>(height));
    cairo_t* to = cairo_create(image.get());
    draw(to, Box{0, 0, width, height});
    cairo_destroy(to);
    cairo_surface_flush(image.get());
    return image;
}

}  // namespace

Image paint(const Line& picture, const Look& look, const Texts& texts) {
    return canvas(picture, [&](cairo_t* to, Box whole) {
        Brush(to, look, texts, picture.where).picture(picture, whole);
    });
}

std::vector<Part> paintParts(const Line& picture, const Look& look, const Texts& texts) {
    std::vector<Part> parts;
    canvas(picture, [&](cairo_t* to, Box whole) {
        Brush brush(to, look, texts, picture.where);
        brush.meet = [&](const Part& part) { return parts.push_back(part), false; };
        brush.picture(picture, whole);
    });
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i].image = canvas(picture, [&](cairo_t* to, Box whole) {
            Brush brush(to, look, texts, picture.where);
            size_t next = 0;
            brush.meet = [&](const Part&) { return next++ == i; };
            brush.picture(picture, whole);
        });
    }
    return parts;
}
