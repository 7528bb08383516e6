/*
 * Defines the package vazio with an empty body, which registers nothing.
 */
#include "nClasses.h"

N_PACOTE(vazio) {}
