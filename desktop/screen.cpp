#include "desktop/screen.h"

#include "desktop/phone.h"
#include "engine/base/text.h"

#include <SDL.h>

#include <cmath>

namespace screen {

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;

bool open(const Device& device) {
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // or SDL swallows the wish to end the program
    if (!device.window) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_setenv("LP_NUM_THREADS", "0", 0);  // pictures are drawn without help: tests run side by side
    }
    if (SDL_Init(SDL_INIT_VIDEO) == 0) {
        if (device.window && SDL_GetCurrentVideoDriver() == std::string_view("offscreen")) {
            logLine("There is no display to open a window on; --script FILE plays without one");
            return false;
        }
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
        window = SDL_CreateWindow("Wyrmhollow", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, device.width,
                                  device.height,
                                  SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    }
    return renew();
}

bool renew() {
    if (context) SDL_GL_DeleteContext(context);
    context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) logLine(std::string("No surface to draw on: ") + SDL_GetError());
    return context;
}

bool isMinimised() { return SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED; }

void size(int& width, int& height) { SDL_GL_GetDrawableSize(window, &width, &height); }

void show() {
    static uint64_t due = 0;
    SDL_GL_SwapWindow(window);
    if (uint64_t now = SDL_GetTicks64(); now < due) SDL_Delay(static_cast<uint32_t>(due - now));
    due = SDL_GetTicks64() + 16;
}

bool asks(const std::string& question) {
    const SDL_MessageBoxButtonData buttons[] = {{SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, "Cancel"},
                                                {SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, "Buy"}};
    const SDL_MessageBoxData box{
        SDL_MESSAGEBOX_INFORMATION, window, "Wyrmhollow", question.c_str(), 2, buttons, nullptr};
    int chosen = 0;
    return SDL_ShowMessageBox(&box, &chosen) == 0 && chosen == 1;
}

void messageBox(const std::string& text) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Wyrmhollow", text.c_str(), window);
}

// --- the mouse is the finger, Escape the back key ---------------------------------------------------------

// A mouse that rests hits the same pixel again and again, which no finger does, and which the game refuses:
// so each click is a part of a pixel away from all others.
static float shiftX = 0, shiftY = 0;

static void touch(void (*tell)(float, float), int x, int y) {
    int width, height, pixelWidth, pixelHeight;
    SDL_GetWindowSize(window, &width, &height);
    size(pixelWidth, pixelHeight);
    tell((static_cast<float>(x) + shiftX) * static_cast<float>(pixelWidth) / static_cast<float>(width),
         (static_cast<float>(y) + shiftY) * static_cast<float>(pixelHeight) / static_cast<float>(height));
}

static void press(int x, int y) {
    shiftX = std::fmod(shiftX + 0.618f, 1.0f);
    shiftY = std::fmod(shiftY + 0.755f, 1.0f);
    touch(phone::down, x, y);
}

static void onKey(SDL_Keycode key) {
    if (key == SDLK_ESCAPE || key == SDLK_AC_BACK) phone::back();
    if (key == SDLK_BACKSPACE) phone::type("\b");
    if (key == SDLK_TAB) phone::type("\t");
    if (key == SDLK_RETURN || key == SDLK_KP_ENTER) phone::type("\n");
}

static void onWindow(int event) {
    if (event == SDL_WINDOWEVENT_SIZE_CHANGED) phone::resize();
    if (event == SDL_WINDOWEVENT_MINIMIZED) phone::leave();
    if (event == SDL_WINDOWEVENT_RESTORED) phone::comeBack(false);
}

bool handOverInput() {
    for (SDL_Event event; SDL_PollEvent(&event);) {
        bool finger = event.button.button == SDL_BUTTON_LEFT;
        switch (event.type) {
        case SDL_QUIT: return false;
        case SDL_MOUSEBUTTONDOWN:
            if (finger) press(event.button.x, event.button.y);
            break;
        case SDL_MOUSEBUTTONUP:
            if (finger) touch(phone::up, event.button.x, event.button.y);
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.state & SDL_BUTTON_LMASK) touch(phone::move, event.motion.x, event.motion.y);
            break;
        case SDL_KEYDOWN: onKey(event.key.keysym.sym); break;
        case SDL_TEXTINPUT: phone::type(event.text.text); break;
        case SDL_WINDOWEVENT: onWindow(event.window.event); break;
        default: break;
        }
    }
    return true;
}

}  // namespace screen
