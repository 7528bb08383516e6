#pragma once

/// The side of a fiscal entry: a purchase or a sale.
enum TTipoMovimento { tmEntrada = 0, tmSaida = 1 };
