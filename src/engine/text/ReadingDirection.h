#pragma once

namespace eng {

/// Whether the player's language is read from the right: then lines, rows and grids begin there, and what
/// stands at the left of its box stands at the right.
bool readsFromRight();
void setReadsFromRight(bool fromRight); // what is shown already follows when it is shown anew

} // namespace eng
