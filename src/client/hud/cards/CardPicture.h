#pragma once

#include <memory>

#include "assets/Forward.h"
#include "stage/Forward.h"
#include "stage/templates/Component.h"

namespace Veskaran::QuorvelEngine {
struct CardAnimationConfig;
}

namespace Veskaran::QuorvelVantle {

// Which shader draws a card's picture, and the layers that it takes. A layer is the picture named as the
// card's with the layer's ending, "cards/MAG01-foreground", and may be missing.
struct CardShaderConfig {
    struct Layer {
        std::string_view SamplerName, Ending;
    };

    std::string_view ShaderName;
    std::vector<Layer> ShaderTextureParams;
};

struct CardShaderConfigs {
    static const CardShaderConfig& GetConfig(const QuorvelEngine::CardAsset& cardAsset, int skinIndex);
};

// The picture of a card, on the texture widget of its object. One of its layers may scroll, and an animated
// one plays the frames "cards/MAG01", "cards/MAG01-2" and so on.
class CardPicture : public Vantle::SceneBehaviour {
public:
    // The player's option.
    inline static bool UseCardAnimations = true;

    static Vantle::Vector2 ScrollOffset(const QuorvelEngine::CardAnimationConfig& config, float seconds);
    static size_t FrameAt(const QuorvelEngine::CardAnimationConfig& config, size_t frameCount, float seconds);

    void Load(const QuorvelEngine::CardAsset& asset, int skinIndex);
    // Stopping brings the first frame back.
    void PlayAnimation(bool play);

protected:
    void OnUpdate() override;

private:
    Vantle::UITexture& Widget() const;
    void LoadAtlas();

    const QuorvelEngine::CardAnimationConfig* _config = nullptr;
    bool _isAnimated = false;
    std::shared_ptr<Vantle::Material> _material;
    std::vector<std::shared_ptr<Vantle::Texture>> _frames;  // only the first, unless it plays
    float _seconds = 0;
};

}  // namespace Veskaran::QuorvelVantle
