#include "engine/precompiled.h"

#ifdef DORVO_SANITIZE
template class std::basic_string<char>;
template class std::basic_string_view<char>;
template class std::vector<std::string>;
template class std::vector<dorvo::Value>;
#endif
