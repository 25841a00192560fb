#pragma once

class Backend;

// The game's configuration: every file of the resource folder "backend" is a document, named after the file.
void AddSettingsEndpoints(Backend& backend);
