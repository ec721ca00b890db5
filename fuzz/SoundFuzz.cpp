/*
 * Opens the input twice, once as a whole sample and once as a stream, and plays whatever opens
 * through a loopback device.
 */
#include "platform/AudioDevice.h"
#include "platform/Voice.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static platform::AudioDevice device(platform::AudioOutput::Loopback);
    for (const auto& voice : {device.OpenSample({data, size}), device.OpenStream({data, data + size})})
    {
        if (!voice)
            continue;

        voice->SetLooping(true);
        voice->Play();
        device.Render(256);
    }
    return 0;
}
