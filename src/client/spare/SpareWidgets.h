#pragma once

#include <map>
#include <string>

#include "client/ui/localised/LanguageFollower.h"
#include "client/ui/tooltips/ToolTipController.h"
#include "stage/Forward.h"
#include "stage/ui/events/UIForwardEvents.h"

namespace Veskaran::QuorvelVantle {

// Lets a widget's texture drift in one direction, wobbling sideways.
class UITextureScroller : public Vantle::SceneBehaviour {
public:
    // Without a call, the widget on this object.
    void SetScrollTexture(Vantle::UITexture* widget);

protected:
    void OnUpdate() override;
    void OnDestroy() override { ShowOffset({}); }

private:
    void ShowOffset(Vantle::Vector2 offset) const;

    float _angle = 0;      // in degrees
    float _speed = 0.1f;   // in textures a second
    float _amplitude = 1;  // 0 for no wobble
    float _pitch = 1;
    std::string _textureName = "_MainTex";  // any other needs a material with a vector "<name>Place"

    Vantle::WeakReference<Vantle::UITexture> _scrollUITex;
    float _distance = 0;

    SAVED_RECORD(UITextureScroller)
};

// Gives the sprite on its object a picture by language, and hides it where there is none.
class UISpriteLanguageSpecific : public LanguageFollower {
public:
    std::string DefaultSpriteName;
    std::map<StringTableLanguage, std::string> LanguageSpecifics;

protected:
    void ShowLanguage() override;

    SAVED_RECORD(UISpriteLanguageSpecific)
};

// Lets the labels of a scroll view draw only while they are inside the trigger on its object.
class ScrollViewCuller : public Vantle::SceneBehaviour {
protected:
    void OnNotice(const Vantle::Notice& notice) override;
};

// Shows its tooltip while the toggle on its object is on.
class ToolTipToggleController : public ToolTipController {
protected:
    void OnWake() override;

private:
    void OnToggleChange(bool isOn);
};

// Passes on those of the pointer's notices that it is told to, besides what its base forwards.
class UIForwardEventsExt : public Vantle::UIForwardEvents {
protected:
    void OnNotice(const Vantle::Notice& notice) override;

private:
    bool _onDragStart = false, _onDragEnd = false, _onLongPress = false;

    SAVED_RECORD(UIForwardEventsExt)
};

// Keeps a material at hand for whoever looks for one on this object.
class UITextureMaterialSetter : public Vantle::SceneBehaviour {
public:
    std::string Material;

    SAVED_RECORD(UITextureMaterialSetter)
};

// Ties an object of a scene to a page.
class GameGuidePageController : public Vantle::SceneBehaviour {
public:
    std::string GameGuidePageAsset;

    SAVED_RECORD(GameGuidePageController)
};

}  // namespace Veskaran::QuorvelVantle
