/*
 * Turns the rows of a statement into photo records, in the order in which they come.
 */
#include "zIriMiniaturas_U.h"
#include "nUtilDB.h"

namespace zIriMiniaturas_U {

std::vector<TnMiniatura> LerMiniaturas(const QString &sql, const QString &grupo, const QString &grupoEmpreendimento)
{
    constexpr int64_t PrimeiraDoEmpreendimento = 20000;
    std::vector<TnMiniatura> fotos;
    const auto linhas = ExecutarSQL(sql);
    linhas->ForEach([&] {
        const TnClientDataSet &linha = *linhas;
        const int64_t seq = linha["SEQ"].AsInteger();
        // With both headings given, photo 19999 stands under grupo and 20000 under
        // grupoEmpreendimento.
        fotos.push_back({seq, linha["FOTOPEQUENA"].AsBytes(), linha["COMENTARIO"].AsString(),
                         seq >= PrimeiraDoEmpreendimento && !grupoEmpreendimento.isEmpty() ? grupoEmpreendimento : grupo});
    });
    return fotos;
}

}
