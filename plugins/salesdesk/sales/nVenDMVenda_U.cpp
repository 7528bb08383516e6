#include "nDMClientDataSet.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDireitoUsuario.h"
#include "nPartesDoTodo.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nVenEntidadeTitulo.h"
#include "nVenSFuncoes_U.h"
#include "nVenStatusImovel.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"

namespace nVenDMVenda_U {

namespace {

QString TextoDia(const Variant &data) { return FormatDateTime("dd/mm/yyyy", data.AsDateTime()); }

/// Of properties in a sale that are in another one too; empty when there are none. They may be sold again by their buyers, or by
/// mistake.
QString TambemEmOutraVenda(const Variant &escritorio, const Variant &venda, const Variant &imovel = {})
{
    const auto outras = ExecutarSQL(
        "select I.CODIGOIMOVEL, V.CODIGOVENDA, V.DATAVENDA from VENDAIMOVEL A "
        "join VENDAIMOVEL I on I.CODIGOESCRIT = A.CODIGOESCRIT and I.CODIGOIMOVEL = A.CODIGOIMOVEL and I.CODIGOVENDA <> A.CODIGOVENDA "
        "join VENDA V on V.CODIGOESCRIT = I.CODIGOESCRIT and V.CODIGOVENDA = I.CODIGOVENDA and V.DATACANCELAMENTO is null "
        "where A.CODIGOESCRIT = :ESCRIT and A.CODIGOVENDA = :VENDA and cast(:IMOVEL as integer) in (0, A.CODIGOIMOVEL) "
        "order by I.CODIGOIMOVEL, V.DATAVENDA desc, V.CODIGOVENDA desc",
        {escritorio, venda, imovel.AsInteger()});
    QStringList avisos;
    for (int64_t anterior = 0; !outras->Eof(); outras->Next())
        if (const TnClientDataSet &o = *outras; o["CODIGOIMOVEL"].AsInteger() != std::exchange(anterior, o["CODIGOIMOVEL"].AsInteger()))
            avisos << QString("O imóvel %1 também está na venda %2, de %3, que não foi cancelada.")
                          .arg(o["CODIGOIMOVEL"].AsString(), o["CODIGOVENDA"].AsString(), TextoDia(o["DATAVENDA"].AsVariant()));
    return avisos.join(u'\n');
}

/// The status of the units follows what is stored.
class TnComStatus : public TnDMClientDataSet {
protected:
    virtual void Anotar(const TnDelta &linha) = 0;
    virtual void Gravada(const TnDelta &) {}
    nVenStatusImovel::TnStatusPelasVendas status;

private:
    void nDataSetProviderBeforeUpdateRecord(TnDelta &linha, bool &) override
    {
        status = {}; // of a row that was refused
        Anotar(linha);
    }
    void nDataSetProviderAfterUpdateRecord(TnDelta &linha) override
    {
        status.Seguir();
        Gravada(linha);
    }
};

}

class TnVenDMVenda : public TnComStatus, public nVenSFuncoes_U::IDMVenda {
    void Anotar(const TnDelta &linha) override
    {
        if (linha.Kind != ukInsert)
            status.AnotarVenda(linha.NewValue("CODIGOESCRIT").AsInteger(), linha.NewValue("CODIGOVENDA").AsInteger());
    }
    void Gravada(const TnDelta &linha) override
    {
        const bool cancelada = !linha.NewValue("DATACANCELAMENTO").IsNull();
        if (linha.Kind != ukModify || cancelada != linha.OldValue("DATACANCELAMENTO").IsNull())
            return;
        nVenEntidadeTitulo::AcompanharCancelamento(linha.NewValue("CODIGOESCRIT").AsInteger(), linha.NewValue("CODIGOVENDA").AsInteger(),
                                                   cancelada);
        cancelou = cancelada;
        reabriu = !cancelada;
    }
    void nClientDataSetAfterPost() override
    {
        TnComStatus::nClientDataSetAfterPost();
        if (std::exchange(cancelou, false) && DireitoUsuario().PegarDireito("actTnMobDPReativarImovel") == "8")
            OferecerReativacao(Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOVENDA").AsInteger());
        if (!std::exchange(reabriu, false))
            return;
        // Its properties may have been sold meanwhile.
        if (const QString dito = TambemEmOutraVenda(Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOVENDA").AsVariant()); !dito.isEmpty())
            nShowMessage(dito);
    }
    /// What was written off because this sale sold it can be offered again.
    static void OferecerReativacao(int64_t escritorio, int64_t venda)
    {
        const auto imoveis = ExecutarSQL(R"(
            select distinct I.CODIGOIMOVEL
            from VENDAIMOVEL I
                join IMOVEL M on M.CODIGOESCRIT = I.CODIGOESCRIT and M.CODIGOIMOVEL = I.CODIGOIMOVEL and M.BAIXADO = '1'
                join IMOVELBAIXA B on B.CODIGOESCRIT = I.CODIGOESCRIT and B.CODIGOIMOVEL = I.CODIGOIMOVEL and B.TIPOMOTIVO = :VENDIDO
            where I.CODIGOESCRIT = :ESCRIT and I.CODIGOVENDA = :VENDA
                and B.SEQ = (select max(U.SEQ) from IMOVELBAIXA U where U.CODIGOESCRIT = I.CODIGOESCRIT and U.CODIGOIMOVEL = I.CODIGOIMOVEL)
                and not exists (select 1 from VENDAIMOVEL O join VENDA V on V.CODIGOESCRIT = O.CODIGOESCRIT and V.CODIGOVENDA = O.CODIGOVENDA
                    where O.CODIGOESCRIT = I.CODIGOESCRIT and O.CODIGOIMOVEL = I.CODIGOIMOVEL and V.DATACANCELAMENTO is null))",
                                         {zIriTipos::baVendido, escritorio, venda});
        imoveis->ForEach([&] {
            const int64_t imovel = imoveis->Fields(0).AsInteger();
            if (nMessageDlg(
                    QString("A venda foi cancelada, e o imóvel %1 está baixado como vendido. Reativar, para que volte a ser oferecido?")
                        .arg(imovel),
                    mtConfirmation, {"Manter", "Reativar"})
                == 1)
                nShowMessage(zIriSFuncoes_U::ReativarImovel(escritorio, imovel, QString("Venda %1 cancelada").arg(venda)));
        });
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        struct TnParte {
            const char *Classe, *Caption;
            bool Unica = false;
        };
        constexpr TnParte Partes[] = {{"TnVenDMVendaImovel", "Imóveis"},
                                      {"TnVenDMVendaVendedor", "Vendedores"},
                                      {"TnVenDMVendaComprador", "Compradores"},
                                      {"TnVenDMVendaParcelaReceberCab", "Pagador", true},
                                      {"TnVenDMVendaParcelaReceberCabGerar", "Planos de Pagamento"},
                                      {"TnVenDMVendaComissaoReceberCab", "Pagador da Comissão", true},
                                      {"TnVenDMVendaComissaoPagar", "Comissões a Pagar"}};
        TnDMClientDataSet::DepoisConfigurar(form);
        for (const TnParte &parte : Partes)
            if (TnDMClientDataSet *detalhe = CriarDetalhe(parte.Classe, ChavePrimaria(), parte.Caption); detalhe && parte.Unica)
                zIriUtils::DesabilitaActionCadastrosUnico(*detalhe);
    }
    bool cancelou = false, reabriu = false;
};
N_CLASSE(TnVenDMVenda);

class TnVenDMVendaImovel : public TnComStatus {
    void Anotar(const TnDelta &linha) override
    {
        for (const Variant &imovel : {linha.OldValue("CODIGOIMOVEL"), linha.NewValue("CODIGOIMOVEL")})
            status.AnotarImovel(linha.NewValue("CODIGOESCRIT").AsInteger(), imovel.AsInteger());
    }
    void Gravada(const TnDelta &linha) override
    {
        if (linha.Kind == ukDelete || (linha.Kind == ukModify && linha.NewValue("CODIGOIMOVEL") == linha.OldValue("CODIGOIMOVEL")))
            return;
        incluido = true;
        aviso = TambemEmOutraVenda(linha.NewValue("CODIGOESCRIT"), linha.NewValue("CODIGOVENDA"), linha.NewValue("CODIGOIMOVEL"));
    }
    void nClientDataSetAfterPost() override
    {
        TnComStatus::nClientDataSetAfterPost();
        if (const QString dito = std::exchange(aviso, {}); !dito.isEmpty())
            nShowMessage(dito);
        if (std::exchange(incluido, false))
            OferecerBaixa(Campo("CODIGOESCRIT").AsInteger(), Campo("CODIGOIMOVEL").AsInteger());
    }
    /// What is sold isn't offered any more.
    void OferecerBaixa(int64_t escritorio, int64_t imovel) const
    {
        const Variant tipo = PegarValorCampo("VENDA", "TIPOVENDA", "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA",
                                             {escritorio, Campo("CODIGOVENDA").AsInteger()});
        if (tipo.AsInteger() == nVenTipos::veImovel && DireitoUsuario().PegarDireito("actTnMobDPBaixaImovel") == "8"
            && !zIriSFuncoes_U::EhImovelBaixado(escritorio, imovel) && !zIriSFuncoes_U::EHImovelLocado(escritorio, imovel)
            && nMessageDlg(QString("O imóvel %1 foi vendido. Dar baixa nele, para que não seja mais oferecido?").arg(imovel),
                           mtConfirmation, {"Manter", "Baixar"})
                == 1)
            nShowMessage(zIriSFuncoes_U::BaixarImovelVendido(escritorio, imovel));
    }
    QString aviso;
    bool incluido = false;
};
N_CLASSE(TnVenDMVendaImovel);

/// The buyers share a sale, as its sellers do: the declarations and the transfers go by it. The next one is offered the rest.
class TnComParticipacao : public TnDMClientDataSet {
    void nClientDataSetNewRecord() override
    {
        TnDMClientDataSet::nClientDataSetNewRecord();
        Campo("PARTICIPACAO") = std::max(100 - SomaDasOutrasPartes(*this, "PARTICIPACAO"), 0.0);
    }
    void ValidarDado() override
    {
        TnDMClientDataSet::ValidarDado();
        ExigirPartesDoTodo(*this, "PARTICIPACAO");
    }
};
N_CLASSE_COMO(TnVenDMVendaComprador, TnComParticipacao);
N_CLASSE_COMO(TnVenDMVendaVendedor, TnComParticipacao);

/// What the brokers get comes out of the office's commission.
class TnVenDMVendaComissaoPagar : public TnDMClientDataSet {
    void nClientDataSetAfterPost() override
    {
        TnDMClientDataSet::nClientDataSetAfterPost();
        const VariantList venda{Campo("CODIGOESCRIT").AsVariant(), Campo("CODIGOVENDA").AsVariant()};
        const QString daVenda = "CODIGOESCRIT = :ESCRIT and CODIGOVENDA = :VENDA";
        const double total = PegarValorCampo("VENDA", "VALORTOTALCOMISSAO", daVenda, venda).AsFloat();
        const double pagar = PegarValorCampo("VENDACOMISSAOPAGAR", "sum(VALORCOMISSAO)", daVenda, venda).AsFloat();
        if (total > 0 && RoundValor(pagar - total) > 0)
            nShowMessage(QString("As comissões a pagar somam %1, e a da venda é de %2.").arg(Dinheiro(pagar), Dinheiro(total)));
    }
};
N_CLASSE(TnVenDMVendaComissaoPagar);

class TnVenDMFPRCFGVENDA : public TnDMClientDataSet {
    void ConfigurarTabela() override
    {
        TnDMClientDataSet::ConfigurarTabela();
        zIriUtils::DesabilitaActionCadastrosUnico(*this);
    }
};
N_CLASSE(TnVenDMFPRCFGVENDA);

}
