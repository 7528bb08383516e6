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

    Variant taxaProposta; ///< in the row that is being entered

    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        taxaProposta = {};
    }

    /// With the rent of a new period come the terms of the last one, and what the office usually agrees.
    void ConfigurarAutoValor(TField *campo) override
    {
        TnDMClientDataSet::ConfigurarAutoValor(campo);
        if (!campo || !Trata(campo, "VLRALUGUEL") || Importacao() || nClientDataSet.State() != dsInsert)
            return;
        const Variant usual =
            PegarValorCampo("EMPRESACONFIGURACAO", "PORCPADRTXADMIN, TAXAMULTAPADRAO", "CODIGOESCRIT = :ESCRIT", {Contrato().front()});
        const Variant ultima = PegarValorCampo(
            "CONTRATOLOCACAO", "VLRALUGUEL, VLRTAXADMIN, PERTAXADMIN, PERCMULTA, VLRBONIFICACAO, VLRMULTACONTRATUAL",
            QString(DoContrato) + " order by case when VLRALUGUEL > 0 then 0 else 1 end, DTVIGINI desc, CODIGOCONTRATOLOCACAO desc",
            Contrato());
        // An agreed 0 is a fee, too, but not that of free months.
        const double taxa =
            ultima[1].IsNull() || ultima[0].AsFloat() == 0 ? usual[0].AsFloat() : Dividir(ultima[1].AsFloat() * 100, ultima[0].AsFloat());
        // It follows a rent that was mistyped first, unless somebody has changed it.
        if (!taxaProposta.IsNull() && Campo("VLRTAXADMIN").AsVariant() == taxaProposta)
            Campo("VLRTAXADMIN") = Variant();
        if (Campo("VLRTAXADMIN").IsNull()) {
            Propor("VLRTAXADMIN", RoundValor(Campo("VLRALUGUEL").AsFloat() * taxa / 100), !ultima[1].IsNull());
            taxaProposta = Campo("VLRTAXADMIN").AsVariant();
        }
        Propor("PERTAXADMIN", ultima[2].IsNull() ? usual[0].AsFloat() : ultima[2].AsFloat(), !ultima[2].IsNull());
        Propor("PERCMULTA", ultima[0].IsNull() ? usual[1].AsFloat() : ultima[3].AsFloat());
        Propor("VLRBONIFICACAO", ultima[4].AsFloat());
        Propor("VLRMULTACONTRATUAL", ultima[5].AsFloat());
    }
    void Propor(const char *campo, double valor, bool mesmoZero = false)
    {
        if ((valor > 0 || mesmoZero) && Campo(campo).IsNull())
            Campo(campo) = valor;
    }
    /// A fee that was proposed, or stored, and that a person has emptied, is agreed to be 0.
    void FirmarTaxas()
    {
        const bool proposta = nClientDataSet.State() == dsInsert
            && PegarValorCampo("EMPRESACONFIGURACAO", "PORCPADRTXADMIN", "CODIGOESCRIT = :ESCRIT", {Contrato().front()}).AsFloat() > 0;
        for (const char *taxa : {"VLRTAXADMIN", "PERTAXADMIN"})
            if (Campo(taxa).IsNull() && (proposta || !Campo(taxa).OldValue().IsNull()))
                Campo(taxa) = 0;
    }

    void nClientDataSetBeforePost() override
    {
        TnDMClientDataSet::nClientDataSetBeforePost();
        if (!Form())
            return;
        FirmarTaxas();
        const auto mudou = [this](const char *campo) { return !(Campo(campo).OldValue() == Campo(campo).AsVariant()); };
        if (std::ranges::any_of(std::array{"VLRALUGUEL", "VLRBONIFICACAO", "PERCMULTA", "VLRTAXADMIN"}, mudou))
            DepoisDeGravar([this, nova = nClientDataSet.State() == dsInsert] {
                nLocRecibosGravados::AvisarMesesJaCobrados(Contrato()[0],
                                                           PegarValorCampo("CONTRATO", "CODIGOIMOVEL", DoContrato, Contrato()),
                                                           Campo("DTVIGINI").AsDateTime(), Campo("DTVIGFIM").AsDateTime(), !nova);
            });
        if (mudou("DTVIGINI") || mudou("DTVIGFIM"))
            DepoisDeGravar([this] { ConferirVigencias(); });
    }
    void ConferirVigencias()
    {
        const TDateTime inicio = Campo("DTVIGINI").AsDateTime(), fim = Campo("DTVIGFIM").AsDateTime();
        const auto outras =
            ExecutarSQL(QString("select CODIGOCONTRATOLOCACAO, DTVIGINI, DTVIGFIM from CONTRATOLOCACAO where ") + DoContrato
                            + " and CODIGOCONTRATOLOCACAO <> :ESTA and DTVIGINI <= :FIM and DTVIGFIM >= :INICIO order by DTVIGINI",
                        {Contrato()[0], Contrato()[1], Campo("CODIGOCONTRATOLOCACAO").AsVariant(), fim, inicio});
        outras->ForEach([&] {
            const TDateTime desde = outras->Fields(1).AsDateTime(), ate = outras->Fields(2).AsDateTime();
            const QString coincide = QString("A vigência de %1 a %2 coincide com a de %3 a %4, e os dois aluguéis serão cobrados.")
                                         .arg(Dia(desde), Dia(ate), Dia(inicio), Dia(fim));
            if (desde >= inicio)
                nShowMessage(coincide + " Corrija uma delas.");
            else if (Confirma(QString("%1\n\nEncerrar a primeira em %2?").arg(coincide, Dia(inicio - 1))))
                Encerrar(outras->Fields(0).AsVariant(), inicio - 1);
        });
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
};
N_CLASSE(TnLocDMCONTRATOLOCACAO);

}
