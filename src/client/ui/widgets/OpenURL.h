#pragma once

#include <string>
#include <string_view>

#include "stage/Forward.h"
#include "stage/templates/Component.h"
#include "stage/ui/events/UIPointerBehaviour.h"

namespace Veskaran::QuorvelVantle {

// A button that stands for one link.
class OpenURLButton : public Vantle::UIPointerBehaviour {
public:
    std::string Url;

    virtual std::string_view URLPrefix() const = 0;
    virtual bool CanOpenURL(std::string_view url) const { return url.starts_with(URLPrefix()); }
    virtual void OpenURL() = 0;
    bool HasURL() const { return !Url.empty() && CanOpenURL(Url); }

protected:
    void OnClick() override;

    SAVED_RECORD(OpenURLButton)
};

// Makes the [url=…] links in the label on its object work. The object needs a collider.
class OpenURLLabel : public Vantle::UIPointerBehaviour {
public:
    // The colours of the whole label, and of it while the pointer is over a link.
    Vantle::Color Normal{0, 0, 1, 1}, HoverUrl{1, 235 / 255.f, 4 / 255.f, 1};

    virtual std::string_view URLPrefix() const = 0;
    virtual bool CanOpenURL(std::string_view url) const { return url.starts_with(URLPrefix()); }
    virtual void OpenURL(std::string_view url) = 0;

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnClick() override;

private:
    // Empty where there is none.
    std::string_view UrlUnderPointer() const;

    Vantle::WeakReference<Vantle::UIText> _label;

    SAVED_RECORD(OpenURLLabel)
};

// Only these go to the system's browser.
bool IsWebLink(std::string_view url);

}  // namespace Veskaran::QuorvelVantle
