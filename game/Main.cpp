#include "game/core/Launch.h"

int main(int inNum, char **inTexts) { return Launch::Run({ inTexts + 1, inTexts + inNum }); }
