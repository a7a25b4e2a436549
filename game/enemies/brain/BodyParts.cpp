#include "game/enemies/brain/BodyParts.h"
#include "engine/core/Log.h"

static bool IsHead(const Destruction *inPart)
{
	auto isSameLetter = [](unsigned char inLetter, char inLower) { return std::tolower(inLetter) == inLower; };
	return !std::ranges::search(inPart->GetObject().GetName(), std::string_view("head"), isSameLetter).empty();
}

BodyParts BodyParts::Find(const SceneObject &inBody)
{
	Destruction *const root = inBody.GetBelow<Destruction>();
	if (root == nullptr) return { };

	SceneObject &chest = root->GetObject();
	const std::vector<Destruction *> parts = chest.GetAllBelow<Destruction>();
	const auto head = std::ranges::find_if(parts, &IsHead);
	if (head != parts.end()) return { root, &chest, &(*head)->GetObject() };

	Log::Error("Unable to find Head transform!");
	return { root, &chest, &chest };
}
