#include "engine/picture/Picture.h"
#include "engine/core/World.h"

struct Settings
{
	int			m_Width = 1280, m_Height = 720;
	int			m_Quality = 0;
	int			m_MaxShaderLevel = 1000;
	Color		m_Ambient{ 0.2f, 0.2f, 0.2f, 1 };
	std::vector<Picture::LightMap> m_LightMaps;
};
static Settings sSettings;

bool Picture::Open(int, int, const char *, bool) { return false; }
void Picture::Close() { }
bool Picture::IsOpen() { return false; }
bool Picture::Save(const std::string &) { return false; }
bool Picture::IsSoftware() { return true; }

int Picture::GetWidth() { return sSettings.m_Width; }
int Picture::GetHeight() { return sSettings.m_Height; }
void Picture::SetSize(int inWidth, int inHeight) { sSettings.m_Width = inWidth; sSettings.m_Height = inHeight; }

void Picture::SetQuality(int inLevel) { sSettings.m_Quality = inLevel; }
int Picture::GetQuality() { return sSettings.m_Quality; }
void Picture::SetMaxShaderLevel(int inLevel) { sSettings.m_MaxShaderLevel = inLevel; }
int Picture::GetMaxShaderLevel() { return sSettings.m_MaxShaderLevel; }
void Picture::SetAmbient(const Color &inColor) { sSettings.m_Ambient = inColor; }
Color Picture::GetAmbient() { return sSettings.m_Ambient; }
std::vector<Picture::LightMap> &Picture::GetLightMaps() { return sSettings.m_LightMaps; }

static void Forget() { sSettings = { }; }
static const bool sIsAdded = AddFacility(EMoment::Restart, &Forget);
