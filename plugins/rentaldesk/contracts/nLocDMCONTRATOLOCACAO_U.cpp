#include "nConfirma.h"
#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nLocRecibosGravados.h"
#include "nSemControles.h"
#include "nUtil.h"
#include "nUtilDB.h"

namespace nLocDMCONTRATOLOCACAO_U {

/// The periods of a rental contract. Each one is charged, so that a readjusted rent has to end the one before it.
class TnLocDMCONTRATOLOCACAO : public TnDMClientDataSet {
    VariantList Contrato() const { return {Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOCONTRATO").AsVariant()}; }
    static constexpr char DoContrato[] = "CODIGOESCRIT = :ESCRIT and CODIGOCONTRATO = :CONTRATO";

    /// With the rent of a new period come the terms of the last one, and what the office usually agrees.
    void ConfigurarAutoValor(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoValor(campo);
        if (!campo || !Trata(campo, "VLRALUGUEL") || Importacao() || nClientDataSet.State() != dsInsert)
            return;
        const Variant usual =
            PegarValorCampo("EMPRESACONFIGURACAO", "PORCPADRTXADMIN, TAXAMULTAPADRAO", "CODIGOESCRIT = :ESCRIT", {Contrato().front()});
        const Variant ultima =
            PegarValorCampo("CONTRATOLOCACAO", "VLRALUGUEL, VLRTAXADMIN, PERTAXADMIN, PERCMULTA, VLRBONIFICACAO, VLRMULTACONTRATUAL",
                            QString(DoContrato) + " order by DTVIGINI desc, CODIGOCONTRATOLOCACAO desc", Contrato());
        const double taxa = ultima[1].AsFloat() > 0 ? Dividir(ultima[1].AsFloat() * 100, ultima[0].AsFloat()) : usual[0].AsFloat();
        Propor("VLRTAXADMIN", RoundValor(Campo("VLRALUGUEL").AsFloat() * taxa / 100));
        Propor("PERTAXADMIN", ultima[2].AsFloat() > 0 ? ultima[2].AsFloat() : usual[0].AsFloat());
        Propor("PERCMULTA", ultima[0].IsNull() ? usual[1].AsFloat() : ultima[3].AsFloat());
        Propor("VLRBONIFICACAO", ultima[4].AsFloat());
        Propor("VLRMULTACONTRATUAL", ultima[5].AsFloat());
    }
    void Propor(const char *campo, double valor)
    {
        if (valor > 0 && Campo(campo).IsNull())
            Campo(campo) = valor;
    }

    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        nova = nClientDataSet.State() == dsInsert;
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        mudouVigencia = std::ranges::any_of(std::array{"DTVIGINI", "DTVIGFIM"}, mudou);
        mudouValor = std::ranges::any_of(std::array{"VLRALUGUEL", "VLRBONIFICACAO", "PERCMULTA", "VLRTAXADMIN"}, mudou);
    }
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        if (!Form())
            return;
        const TDateTime inicio = Campo("DTVIGINI").AsDateTime();
        if (std::exchange(mudouValor, false))
            nLocRecibosGravados::AvisarMesesJaCobrados(Contrato()[0], PegarValorCampo("CONTRATO", "CODIGOIMOVEL", DoContrato, Contrato()),
                                                       inicio, Campo("DTVIGFIM").AsDateTime(), !nova);
        if (!std::exchange(mudouVigencia, false))
            return;
        const Variant outra = PegarValorCampo(
            "CONTRATOLOCACAO", "CODIGOCONTRATOLOCACAO, DTVIGINI, DTVIGFIM",
            QString(DoContrato) + " and CODIGOCONTRATOLOCACAO <> :ESTA and DTVIGINI <= :FIM and DTVIGFIM >= :INICIO order by DTVIGINI",
            {Contrato()[0], Contrato()[1], Campo("CODIGOCONTRATOLOCACAO").AsVariant(), Campo("DTVIGFIM").AsVariant(), inicio});
        if (outra[0].IsNull())
            return;
        const QString coincide =
            QString("A vigência de %1 a %2 coincide com a de %3 a %4, e os dois aluguéis serão cobrados.")
                .arg(Dia(outra[1].AsDateTime()), Dia(outra[2].AsDateTime()), Dia(inicio), Dia(Campo("DTVIGFIM").AsDateTime()));
        if (outra[1].AsDateTime() >= inicio)
            nShowMessage(coincide + " Corrija uma delas.");
        else if (Confirma(QString("%1\n\nEncerrar a primeira em %2?").arg(coincide, Dia(inicio - 1))))
            Encerrar(outra[0], inicio - 1);
    }
    static QString Dia(TDateTime data) { return FormatDateTime("dd/mm/yyyy", data); }
    void Encerrar(const Variant &codigo, TDateTime fim)
    {
        const TnSemControles semControles(nClientDataSet);
        const TnClientDataSet::TBookmark esta = nClientDataSet.GetBookmark();
        if (nClientDataSet.Locate("CODIGOCONTRATOLOCACAO", codigo)) {
            nClientDataSet.Edit();
            Campo("DTVIGFIM") = fim;
            nClientDataSet.Post();
        }
        nClientDataSet.GotoBookmark(esta);
    }

    bool nova = false, mudouVigencia = false, mudouValor = false; ///< of the row that is being stored
};
N_CLASSE(TnLocDMCONTRATOLOCACAO);

}
