#pragma once

#include <map>
#include <string>
#include <vector>

#include "client/ui/localised/LanguageFollower.h"
#include "stage/templates/Component.h"
#include "stage/tween/Tween.h"

namespace Vantle {
class UITexture;
}

namespace Veskaran::QuorvelVantle {

// Slides the part that the texture widget on its object shows, once or for ever, in real time.
class UITextureUVScroll : public Vantle::SceneBehaviour {
public:
    // From the start, also while it runs.
    void Scroll();

protected:
    void OnStart() override;

private:
    Vantle::Vector2 _targetUV;
    float _time = 0;
    bool _playOnStart = false, _loop = false;
    Vantle::EaseType _tweenType = Vantle::EaseType::ExpoOut;

    std::optional<Vantle::Vector2> _startingUV;
    Vantle::Tween _scroll;

    SAVED_RECORD(UITextureUVScroll)
};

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

// A flip-book of pictures, such as a spinner.
class UITextureAnimation : public Vantle::SceneBehaviour {
public:
    Vantle::WeakReference<Vantle::UITexture> UITexture;
    std::vector<std::string> Textures;
    int FrameRate = 30;
    bool PlayOnAwake = false, PixelSnap = false, IgnoreTimescale = false;
    bool Loop = true;  // it runs only while this is set

    // From the first picture.
    void Play();
    // The present picture stays.
    void Stop() { Vantle::StopRoutine(_animation); }

protected:
    void OnWake() override;

private:
    Vantle::Routine Animate();

    Vantle::RoutineHandle _animation;

    SAVED_RECORD(UITextureAnimation)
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

}  // namespace Veskaran::QuorvelVantle
