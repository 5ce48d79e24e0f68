#pragma once

// The application as the platform sees it: launched once, then sent to the background and back.
class AppDelegate {
public:
    static constexpr double frameSeconds = 1.0 / 60;

    virtual ~AppDelegate() = default;
    virtual bool launch();
    virtual void enterBackground();
    virtual void enterForeground();
};
