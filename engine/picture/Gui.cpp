#include "engine/picture/Gui.h"

void Gui::Rectangle(const Vec2 &, const Vec2 &, const Color &) { }
void Gui::Picture(const Vec2 &, const Vec2 &, const Res<Texture> &, const Color &) { }
void Gui::Label(const Vec2 &, std::string_view, const Color &, float) { }
