#pragma once
#include "engine/core/SceneObject.h"
#include "engine/picture/Mesh.h"

/// A text that stands in the world and shines: signs, numbers on machines. One line, for who looks forward, its middle at the object
class Lettering final : public Component
{
public:
	FIELD(std::string, m_Text);
	FIELD(float, m_Size, 0.2f);												///< Height of the line in metres
	FIELD(float, m_Width, 0);												///< Larger texts are made to fit; 0: any width is good
	FIELD(Color, m_Color);

	void				SetText(std::string inText);

private:
	void				OnCreated() override;
	void				OnLate() override;
	void				Write();

	Res<Mesh>			m_Mesh;
	uint32_t			m_Sheet = 0;										///< The letters' pictures that it was written with
};
