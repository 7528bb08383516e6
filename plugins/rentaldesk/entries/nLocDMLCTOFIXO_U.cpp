#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nLocRecibosGravados.h"
#include "nUtilDB.h"
#include <algorithm>
#include <array>

using namespace nLocRecibosGravados;

namespace nLocDMLCTOFIXO_U {

class TnLocDMLCTOFIXO : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        const bool outraCobranca = std::ranges::any_of(std::array{"DTREFERENCIA", "CODIGOEVENTO", "VLREVENTO", "LCTOINQUI"},
                                                       [this](auto nome) { return Campo(nome).AsVariant() != Campo(nome).OldValue(); });
        if (Form())
            DepoisDeGravar([this, outraCobranca] { Avisar(outraCobranca); });
    }
    void Avisar(bool outraCobranca) const
    {
        // Another station may have made the receipt while the entry was on the screen.
        const int64_t recibo =
            PegarValorCampo("LCTOFIXO", "CODIGORECIBO", "CODIGOESCRIT = ? and CODIGOIMOVEL = ? and SEQ = ?",
                            {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), Campo("SEQ").AsVariant()})
                .AsInteger();
        if (recibo != 0) {
            if (outraCobranca)
                nShowMessage(
                    QString("Este lançamento já está no recibo %1, que ficou como estava. Para cobrar o que mudou, exclua o recibo "
                            "e gere-o de novo.")
                        .arg(recibo));
            return;
        }
        const TDateTime mes = Campo("DTREFERENCIA").AsDateTime();
        const Variant escritorio = Campo("CODIGOESCRIT").AsVariant(), imovel = Campo("CODIGOIMOVEL").AsVariant();
        QStringList avisos;
        if (const QString gravado = RecibosGravados(escritorio, imovel, mes, mes); !gravado.isEmpty())
            avisos << gravado + " e não terá este lançamento. Mude a competência dele, ou exclua o recibo e gere-o de novo.";
        if (const QString quemSaiu = Campo("LCTOINQUI").AsBoolean() ? InquilinoQueSaiu(escritorio, imovel, mes) : QString();
            !quemSaiu.isEmpty())
            avisos << QString("O recibo de rescisão de %1 já foi gravado e não terá este lançamento. Para cobrá-lo de quem saiu, exclua "
                              "esse recibo em Rescindir Contrato (F8) e grave-o de novo.")
                          .arg(quemSaiu);
        if (!avisos.isEmpty())
            nShowMessage(avisos.join("\n\n"));
    }
};
N_CLASSE(TnLocDMLCTOFIXO);

class TnLocDMLCTOPROGRAMADO : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        if (Form() && nClientDataSet.State() == dsInsert)
            DepoisDeGravar([this] {
                AvisarMesesJaCobrados(Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), Campo("DTINICIO").AsDateTime(),
                                      Campo("DTFIM").AsDateTime());
            });
    }
};
N_CLASSE(TnLocDMLCTOPROGRAMADO);

}
