#pragma once
#include <string>
#include <string_view>

std::string		MakeAddress(std::string_view inText);					///< What may be handed to a browser; empty when the text is no web address
bool			OpenInBrowser(const std::string &inAddress);
