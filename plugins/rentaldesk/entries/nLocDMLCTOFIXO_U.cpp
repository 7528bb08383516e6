#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nLocRecibosGravados.h"

using namespace nLocRecibosGravados;

namespace nLocDMLCTOFIXO_U {

class TnLocDMLCTOFIXO : public TnDMClientDataSet {
    /// Its receipt keeps what it took.
    void AvisarQueFoiCobrado(const char *situacao)
    {
        if (const Variant recibo = Campo("CODIGORECIBO").AsVariant(); Form() && !recibo.IsNull())
            DepoisDeGravar([texto = QString("O recibo %1 %2. Exclua o recibo e gere-o de novo, ou acerte a diferença com outro lançamento.")
                                        .arg(recibo.AsString(), situacao)] { nShowMessage(texto); });
    }
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        if (std::ranges::any_of(std::array{"CODIGOIMOVEL", "DTREFERENCIA", "CODIGOEVENTO", "VLREVENTO", "LCTOINQUI", "GERARRECIBOISOLADO"},
                                mudou))
            AvisarQueFoiCobrado("já tem este lançamento como ele era");
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        AvisarQueFoiCobrado("continua com este lançamento");
    }
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        if (!Form() || !Campo("CODIGORECIBO").IsNull())
            return;
        const TDateTime mes = Campo("DTREFERENCIA").AsDateTime();
        const Variant escritorio = Campo("CODIGOESCRIT").AsVariant(), imovel = Campo("CODIGOIMOVEL").AsVariant();
        QStringList avisos;
        if (const QString gravado = RecibosGravados(escritorio, imovel, mes, mes); !gravado.isEmpty())
            avisos << gravado + " e não terá este lançamento. Mude a competência dele, ou exclua o recibo e gere-o de novo.";
        // An isolated receipt goes to who left, unless somebody else lives there by then.
        const QString quemSaiu = Campo("LCTOINQUI").AsBoolean() ? InquilinoQueSaiu(escritorio, imovel, mes) : QString();
        const bool vago = !quemSaiu.isEmpty() && !TemInquilino(escritorio, imovel, mes);
        if (!quemSaiu.isEmpty() && !(vago && Campo("GERARRECIBOISOLADO").AsBoolean()))
            avisos << QString("O recibo de rescisão de %1 já foi gravado e não terá este lançamento. Para cobrá-lo de quem saiu, exclua "
                              "esse recibo em Rescindir Contrato (F8) e grave-o de novo%2.")
                          .arg(quemSaiu, vago ? " ou, se já foi pago, cobre o lançamento em recibo isolado" : "");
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
