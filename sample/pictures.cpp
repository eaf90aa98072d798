#include "sample/files.h"

void make_pictures(GameFiles&) {}
