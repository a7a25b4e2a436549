#pragma once
#include "engine/core/SceneObject.h"
#include <functional>

/// What is said and written in the game, by its identifiers: "WEP00_006.A"
class SpeechTable
{
public:
	using Finished = std::function<void (const std::string &inID)>;

	static std::string	GetSpeech(std::string_view inID);					///< An unknown one is an error in the log
	static float		PlaySpeech(const std::string &inID, SceneObject &inFrom, Finished inFinished = { });	///< Its seconds; -1 for an unknown one, which never ends
};
