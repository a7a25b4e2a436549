#pragma once
#include "game/presentation/CameraProfileBase.h"
#include "game/presentation/RenderToTextureBase.h"

/// The player's view goes into a texture, which the slow motion's camera shows bent
class CameraGameBulletTime : public CameraProfileBase
{
public:
	Res<RenderTexture>	CameraRenderTexture;

private:
	void				OnEnabled() override;
	void				Switch(bool inIsOn);
	Task				Enable();
	Task				Disable();
	void				Cancel()											{ Switch(false); }
};

/// What bends the view in slow motion. Enabling it asks for the camera profile
class RenderToTextureBulletTime : public RenderToTextureBase
{
public:
	FIELD(Ref<CameraGameBulletTime>, m_CameraGameBulletTimeProfile);

	static Vec2			TransformVertex(float inX, float inY);
	static Color		GetColorFromPosition(float inX, float inY);

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
	static std::pair<int, int> GetSize();									///< That the texture should have
	void				GetSourceCameras() override							{ }	///< The profile knows them
	void				CreateTargetTexture() override;
	void				CreatePostProcessCamera() override;
	void				CreatePostProcessObject() override;
};
