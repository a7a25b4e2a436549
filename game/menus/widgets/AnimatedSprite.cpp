#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/picture/Material.h"
#include "engine/picture/Renderer.h"

namespace
{
	/// Plays a sheet of pictures on its renderer's material: from left to right, then from top to bottom
	class AnimatedSprite : public Component
	{
	public:
		FIELD(int, colCount, 4);
		FIELD(int, rowCount, 4);
		FIELD(int, colNumber);												///< Column of the first cell
		FIELD(int, rowNumber);
		FIELD(int, totalCells, 4);
		FIELD(int, fps, 10);

	private:
		void			OnFrame() override;
	};
}
COMPONENT(AnimatedSprite);

void AnimatedSprite::OnFrame()
{
	if (colCount < 1 || rowCount < 1 || totalCells < 1) return;
	const int cell = int(int64_t(Clock::Now() * fps) % totalCells);
	const Vec2 size{ 1 / float(colCount), 1 / float(rowCount) };
	const Vec2 offset{ float(cell % colCount + colNumber) * size.x, 1 - size.y - float(cell / colCount + rowNumber) * size.y };
	GetObject().Need<Renderer>().GetOwnMaterial().SetColor(Material::cMainTexturePlace, { size.x, size.y, offset.x, offset.y });
}
