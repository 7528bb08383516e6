/*
 * Tells the user when a fixed or scheduled entry comes too late for a receipt that is already
 * recorded. Nothing here stops a save or a deletion. For a fixed entry, the receipt code stored in
 * its row decides: with one, the warning is that the receipt keeps the entry as it was; without
 * one, the month's receipts and any tenant who left are looked up. A new scheduled entry has its
 * whole period checked.
 */
#include "nDMClientDataSet.h"
#include "nDialogos.h"
#include "nLocRecibosGravados.h"
#include "nUtilDB.h"
#include <algorithm>
#include <array>

using namespace nLocRecibosGravados;

namespace nLocDMLCTOFIXO_U {

class TnLocDMLCTOFIXO : public TnDMClientDataSet {
    /// That has the entry. Another station may have made it while the entry was on the screen.
    Variant Recibo() const
    {
        // Read from the table by the entry's key and not from the field on the screen, which may
        // be older. Null means that no receipt has taken the entry.
        return PegarValorCampo("LCTOFIXO", "CODIGORECIBO", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and SEQ = :SEQ",
                               {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), Campo("SEQ").AsVariant()});
    }
    /// It keeps what it took.
    static void AvisarQueFoiCobrado(const Variant &recibo, const char *situacao)
    {
        nShowMessage(QString("O recibo %1 %2. Exclua o recibo e gere-o de novo, ou acerte a diferença com outro lançamento.")
                         .arg(recibo.AsString(), situacao));
    }
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        if (!Form())
            return;
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        // These six fields change what is charged, to whom or when. Raising VLREVENTO from 100 to
        // 120 on a charged entry warns; changing any other field doesn't. The result is worked out
        // before the post and captured by value, as the local lambda is gone when the queued
        // function runs.
        const bool outraCobranca = std::ranges::any_of(
            std::array{"CODIGOIMOVEL", "DTREFERENCIA", "CODIGOEVENTO", "VLREVENTO", "LCTOINQUI", "GERARRECIBOISOLADO"}, mudou);
        DepoisDeGravar([this, outraCobranca] {
            const Variant recibo = Recibo();
            if (recibo.IsNull())
                AvisarRecibosGravados();
            else if (outraCobranca)
                AvisarQueFoiCobrado(recibo, "já tem este lançamento como ele era");
        });
    }
    void nClientDataSetBeforeDelete() override
    {
        TnDMClientDataSet::nClientDataSetBeforeDelete();
        if (!Form())
            return;
        // Read before the deletion, since the row that holds the receipt code won't be there
        // afterwards. The queued function carries its own copy.
        if (const Variant recibo = Recibo(); !recibo.IsNull())
            DepoisDeGravar([recibo] { AvisarQueFoiCobrado(recibo, "continua com este lançamento"); });
    }
    void AvisarRecibosGravados() const
    {
        const TDateTime mes = Campo("DTREFERENCIA").AsDateTime();
        const Variant escritorio = Campo("CODIGOESCRIT").AsVariant(), imovel = Campo("CODIGOIMOVEL").AsVariant();
        // The same date serves as both ends; RecibosGravados moves the first one back to the start
        // of the month.
        const QString gravado = RecibosGravados(escritorio, imovel, mes, mes);
        // An entry that isn't for the tenant never looks for one who left, so only the month's
        // receipt can matter to it.
        const QString quemSaiu = Campo("LCTOINQUI").AsBoolean() ? InquilinoQueSaiu(escritorio, imovel, mes) : QString();
        // An isolated receipt goes to who left, unless somebody else lives there by then.
        const bool vago = !quemSaiu.isEmpty() && !TemInquilino(escritorio, imovel, mes), isolado = Campo("GERARRECIBOISOLADO").AsBoolean();
        // Up to two notices are joined. If somebody left in 03/2025, a new tenant lives there and
        // the month's receipt is recorded, both appear: one for charging who left, one for
        // charging who lives there. If the property is vacant, an entry that isn't isolated gets
        // just the first, and an isolated one just the last, provided the month has its receipt.
        QStringList avisos;
        if (!quemSaiu.isEmpty() && !(vago && isolado))
            avisos << QString("O recibo de rescisão de %1 já foi gravado e não terá este lançamento. Para cobrá-lo de quem saiu, exclua "
                              "esse recibo em Rescindir Contrato (F8) e grave-o de novo ou, se já foi pago, %2.")
                          .arg(quemSaiu,
                               vago ? "cobre o lançamento em recibo isolado"
                                    : "use \"Lançar Conta a Receber ou a Pagar\" no lugar deste lançamento");
        // In another month, the next tenant would pay for who left.
        if (!gravado.isEmpty() && quemSaiu.isEmpty())
            avisos << gravado + " e não terá este lançamento. Mude a competência dele, ou exclua o recibo e gere-o de novo.";
        else if (!gravado.isEmpty() && !vago)
            avisos << "Para cobrá-lo de quem mora lá agora, mude a competência dele, ou exclua o recibo do mês e gere-o de novo.";
        else if (!gravado.isEmpty() && isolado)
            avisos << gravado + " e não terá este lançamento. Exclua o recibo e gere-o de novo.";
        if (!avisos.isEmpty())
            nShowMessage(avisos.join("\n\n"));
    }
};
N_CLASSE(TnLocDMLCTOFIXO);

class TnLocDMLCTOPROGRAMADO : public TnDMClientDataSet {
    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        // The state is tested now because the dataset is no longer inserting once the record is
        // posted. Changing an existing scheduled entry gives no notice here.
        if (Form() && nClientDataSet.State() == dsInsert)
            DepoisDeGravar([this] {
                AvisarMesesJaCobrados(Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOIMOVEL").AsVariant(), Campo("DTINICIO").AsDateTime(),
                                      Campo("DTFIM").AsDateTime());
            });
    }
};
N_CLASSE(TnLocDMLCTOPROGRAMADO);

}
