#pragma once

// How often this program has allocated memory with new.
int AllocationCount();
