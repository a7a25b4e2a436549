#pragma once
#include "engine/picture/StillPicture.h"
#include "game/presentation/CameraGameMenu.h"
#include "game/presentation/RenderToTextureBase.h"

/// The picture behind in-game menus. Enabling it draws the world into a small texture, blurs this into a second texture, and asks for the camera profile that
/// shows the second texture instead of the world
class RenderToTextureMenu : public RenderToTextureBase
{
public:
	FIELD(Ref<CameraGameMenu>, m_CameraGameMenuProfile);
	FIELD(Res<Material>, m_SimpleMaterial);									///< The material that shows the finished picture. It is replaced by a copy

	const RenderTexture &GetFrozenPicture() const							{ return *m_TargetTexture2; }

private:
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;

	void				GetSourceCameras() override;
	void				CreateTargetTexture() override;
	void				CreatePostProcessCamera() override;
	void				CreatePostProcessObject() override;

	std::pair<int, int>	GetSize() const override;
	void				Capture();

	Res<RenderTexture>	m_TargetTexture2;
	Ref<StillPicture>	m_StillPicture;
};
