// Any bytes as a picture, a model or a sound of a bundle that somebody has sent.
#include "stage/audio/SoundReader.h"
#include "stage/render/Image.h"
#include "stage/render/models/ModelData.h"

using namespace Vantle;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    const auto file = std::make_shared<std::string>(reinterpret_cast<const char*>(data), size);
    Image::Decode(*file);
    ModelData::Read("", *file);
    if (const auto sound = SoundReader::Open(file)) {
        int16_t samples[4096];
        for (int pieces = 0; pieces < 100 && sound->Read(samples) > 0; ++pieces) continue;
        sound->Seek(0.1f);
        sound->Read(samples);
    }
    return 0;
}
