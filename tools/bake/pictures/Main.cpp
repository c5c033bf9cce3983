// Bakes art/pictures into the bundle "Pictures".
#include "bake/pictures/Pages.h"

int main(int argc, char** argv) { return Bake::Run(argc, argv, Bake::BakePictures); }
