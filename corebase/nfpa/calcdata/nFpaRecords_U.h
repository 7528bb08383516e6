/*
 * Carries an establishment's code, name and InscrFederal as plain values.
 */
#pragma once
#include <QString>

namespace nFpaRecords_U {

struct TnDadosEstab {
    int64_t CodigoEstab = 0;
    QString NomeEstab, InscrFederal;
};

}
