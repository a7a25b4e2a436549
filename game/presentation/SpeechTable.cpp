// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/presentation/SpeechTable.h"
#include "engine/core/World.h"

std::string SpeechTable::GetSpeech(std::string_view) { return { }; }
float SpeechTable::PlaySpeech(const std::string &, SceneObject &, Finished) { return { }; }
