#pragma once

// Gives the saved rankings their first entries, from a file. Those that have had theirs stay as they are.
void ranking_tables_load();
