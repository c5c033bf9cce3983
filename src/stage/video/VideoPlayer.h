#pragma once

#include <map>

#include "common/weak/WeakEvent.h"
#include "stage/Forward.h"
#include "stage/render/Texture.h"
#include "vantle/scene/SceneBehaviour.h"

namespace Vantle {

struct Film;

// Plays a film into a texture, in real time and without sound.
class VideoPlayer : public SceneBehaviour {
public:
    // The address's last part, without the ending, names the film.
    std::string Url;
    bool IsLooping = false;
    // One of the two follows Prepare, in the next update.
    Veskaran::Common::WeakEvent<> Prepared;
    Veskaran::Common::WeakEvent<std::string> Failed;

    // Null when there is none.
    static const Film* FilmAt(const std::string& url);

    void Prepare();
    // To be called once the film is prepared.
    void Play();
    // The film has to be prepared anew afterwards, as after its end.
    void Stop();
    bool IsPreparing() const { return _isPreparing; }
    bool IsPlaying() const { return _isPlaying; }
    void SetTime(float seconds) { _time = seconds; }
    // Null while it isn't playing.
    TexturePtr Frame() const;

protected:
    void OnWake() override;
    void OnUpdate() override;
    void OnDisable() override { Stop(); }

private:
    void FitFrame(int width, int height);
    void Draw(Painter* painter);

    const Film* _film = nullptr;
    WeakReference<Camera> _camera;
    std::map<std::string, TexturePtr> _pictures;
    float _time = 0;
    bool _isPreparing = false;
    bool _isPlaying = false;
};

}  // namespace Vantle
