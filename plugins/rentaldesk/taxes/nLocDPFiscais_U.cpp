/*
 * Builds lists from the user's parameters into a client dataset: service invoices on one side,
 * yearly rental and sales figures on the other. Executar empties the list and calls the Listar of
 * the concrete class, which fills an engine object from the parameters, runs it and hands its
 * results to Incluir row by row. The invoice classes share one way of filling and showing, the
 * yearly ones share parameters, warnings and month rows. An engine object lives only during one
 * Listar, so cancelling an invoice later works from the row in the grid.
 */
#include "nConfirma.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDimob.h"
#include "nLocEntidadeNotaFiscal.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QScopeGuard>

using namespace nDimob;
using namespace nLocEntidadeNotaFiscal;

/// Service invoices and the yearly figures, each as a list.
namespace nLocDPFiscais_U {

namespace {

// A concrete list has to supply only Listar; clearing, the frozen controls, the cursor and the
// hint about an empty result are handled around it by Executar.
class TnListagem : public TnDMPowerParamTab {
protected:
    using TnValores = std::vector<std::pair<const char *, Variant>>;

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        CriarTab("Resultado");
    }
    void Executar() override
    {
        TnDMPowerParamTab::Executar();
        EmptyDataSetCDS(nClientDataSet);
        nClientDataSet.DisableControls();
        // Runs on every way out, also when Listar throws or aborts; otherwise the grid would stay
        // frozen after a refused invoice date.
        const auto mostrar = qScopeGuard([this] {
            nClientDataSet.First();
            nClientDataSet.EnableControls();
        });
        Listar();
        // Said only when nothing else was, since an earlier message may already tell why the list
        // is empty.
        if (nClientDataSet.IsEmpty() && Mensagens.IsEmpty())
            Msg(ntMsgAviso, "Nada foi encontrado para estes parâmetros.");
    }
    virtual void Listar() = 0;

    int64_t Escritorio() const { return Param("pCodigoEscrit").AsInteger(); }
    void Incluir(const TnValores &valores, const TnValores &outros = {})
    {
        TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
        // Both lists go into the same new row, the second one last, so that a column named in both
        // would end with the value from outros.
        for (const TnValores &lista : {valores, outros})
            for (const auto &[coluna, valor] : lista)
                nClientDataSet[coluna] = valor;
        edicao.Post();
    }
};

class TnNotas : public TnListagem {
protected:
    void Configurar(TnLocListaNotaFiscal &lista)
    {
        lista.CodigoEscrit = Escritorio();
        lista.DataInicial = Param("pDataInicial").AsDate();
        lista.DataFinal = Param("pDataFinal").AsDate();
        lista.SerieNotaServ = Param("pSerie").AsString();
        lista.NumeroInicialNotaServ = Param("pNumeroInicial").AsInteger();
        lista.MsgLista = &Mensagens;
    }
    void Mostrar(TnLocListaNotaFiscal &lista)
    {
        lista.GerarDadosNotaFiscal();
        for (const TnLocNotaFiscal &nota : lista.ListaNotaFiscal) {
            QString servicos;
            for (const TnLocNotaFiscalItem &item : nota.ItemNota)
                Add(servicos, item.DescricaoServicoNota, ", ");
            // The row has room for one ISS amount, that of the first tax of this type; an invoice
            // without one shows 0 and the end iterator is not read.
            const auto iss = std::ranges::find(nota.Imposto, zIriTipos::ipIss, &TnLocNotaFiscalImposto::TipoImposto);
            Incluir({{"SERIE", nota.SerieNotaServ},
                     {"NUMERO", nota.NumeroNotaServ},
                     {"EMISSAO", nota.DataEmissao},
                     {"NOME", nota.Cliente.NomeRazaoSocial},
                     {"INSCFEDERAL", nota.Cliente.InscrFederal},
                     {"SERVICOS", servicos},
                     {"BRUTO", nota.ValorBruto},
                     {"ISS", iss != nota.Imposto.end() ? iss->ValorImposto : 0},
                     {"RETIDO", nota.ValorImposto},
                     {"LIQUIDO", nota.ValorLiquido}});
        }
    }
};

class TnAnual : public TnListagem {
protected:
    void DataModuleCreate() override
    {
        TnListagem::DataModuleCreate();
        // Proposes the year before the server's: on any day of 2026 the parameter starts as 2025.
        Param("pAno") = YearOf(PegarDataServidor(true)) - 1;
    }
    void Configurar(TnDimob &dimob)
    {
        dimob.CodigoEscrit = Escritorio();
        dimob.AnoCalendario = int(Param("pAno").AsInteger());
        dimob.CodigoImovel = Param("pCodigoImovel").AsString();
        dimob.CodigoProprietario = Param("pCodigoPessoaFin").AsString();
        dimob.Progresso = &Progresso();
    }
    void Avisar(const TnDimob &dimob)
    {
        // Looked up only when income records were found; an empty list has other causes, and the
        // hint would mislead.
        if (!dimob.ListaRendimentos.empty() && !PegarTemRegistro("EVENTO", "VLRALUGUEL <> 0"))
            Msg(ntMsgAviso,
                "Nenhum evento conta como aluguel: informe o Valor do Aluguel, da Comissão e do IRRF, do grupo DIMOB, em Cadastros > Tabelas > "
                "Eventos.");
        if (!dimob.RecibosEmParte.isEmpty())
            Msg(ntMsgAviso,
                "Estes recibos contam por inteiro, mas o inquilino pagou só uma parte: " + dimob.RecibosEmParte.join(", ") + '.');
    }
    /// One row for each month with income.
    void MostrarMeses(const TFichaRendimento &ficha, const std::function<TnValores(const TRendimento &)> &outros)
    {
        const TDadosContrato &contrato = ficha.DadosContrato;
        // The position in the list is the month, so the counter advances before the owner is
        // tested. With an owner code only in the third entry, the first two are counted and
        // skipped, and the one row says month 3.
        for (int mes = 0; const TRendimento &r : ficha.Rendimentos)
            if (++mes; r.CodigoProprietario != 0)
                Incluir({{"NOME", contrato.Proprietario.Nome},
                         {"INSCFEDERAL", contrato.Proprietario.InscFederal},
                         {"CONTRATO", contrato.NumeroContrato},
                         {"MES", mes},
                         {"VALOR", r.RendBruto},
                         {"COMISSAO", r.ValorComisao},
                         {"IRRF", r.ImpostoRetido}},
                        outros(r));
    }
};

}

class TnLocDPGerarNotasServico : public TnNotas {
protected:
    void DataModuleCreate() override
    {
        TnNotas::DataModuleCreate();
        Param("pDataEmissao") = PegarDataServidor(true);
    }
    void Listar() override
    {
        TnLocListaGerarNotaFiscal lista;
        Configurar(lista);
        lista.DataEmissao = Param("pDataEmissao").AsDate();
        // Asked before Mostrar runs the generation, so that a refusal leaves no invoice behind.
        // Abort then leaves through the guard in Executar.
        if (lista.DataEmissao > PegarDataServidor(true)
            && !Confirma(
                QString("O dia %1 ainda não chegou, e depois destas notas nenhuma poderá ter uma data anterior. Gerar mesmo assim?")
                    .arg(FormatDateTime("dd/mm/yyyy", lista.DataEmissao))))
            Abort();
        lista.PeriodoNota = Param("pPeriodo").AsString();
        lista.ObservacaoNota = Param("pObservacao").AsString();
        lista.TipoNotaEmitir = zIriTipos::TnTipoEmissaNota(Param("pTipoNota").AsInteger());
        lista.CodigoCliente = Param("pCodigoPessoaFin").AsString();
        lista.CodigoServicoNota = Param("pCodigoServicoNota").AsString();
        // 0 stands for a number that wasn't given. The next one is looked up by office and series,
        // so each series counts for itself.
        if (lista.NumeroInicialNotaServ == 0)
            lista.NumeroInicialNotaServ = PegarProximoCodigo(
                "NOTASERVICO", "NUMERONOTASERV", "CODIGOESCRIT = :ESCRIT and SERIENOTASERV = :SERIE", {Escritorio(), lista.SerieNotaServ});
        Mostrar(lista);
        // Checked after an empty run only. With a single event that has a service the hint is left
        // out, because the cause must then lie elsewhere.
        if (lista.ListaNotaFiscal.empty() && !PegarTemRegistro("EVENTO", "CODIGOSERVICONOTA is not null"))
            Msg(ntMsgAviso,
                "Nenhum evento tem um serviço. Com \"Emitir Nota Locação\" em Configurações > Gerais da Empresa, escolha-o em Cadastros > "
                "Tabelas > Eventos.");
    }
};
N_CLASSE(TnLocDPGerarNotasServico);

class TnLocDPListarNotasServico : public TnNotas {
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnNotas::DepoisConfigurar(form);
        form.CriarToolButton("Cancelar Nota", "Cancelar a nota e liberar os seus recibos para outra", "F8", [this] { Cancelar(); });
    }
    void Cancelar()
    {
        if (nClientDataSet.IsEmpty())
            throw Exception("Liste as notas primeiro.");
        const QString serie = nClientDataSet["SERIE"].AsString();
        const int64_t numero = nClientDataSet["NUMERO"].AsInteger();
        // The answer is the position of the button, so 0 is Sim and any other result leaves the
        // invoice as it is.
        if (nMessageDlg(QString("Cancelar a nota %1 %2?").arg(serie).arg(numero), mtConfirmation, {"Sim", "Não"}, 1) != 0)
            return;
        // The stored invoice goes first: if this throws, the row is still in the list and agrees
        // with the database.
        CancelarNotaServico(Escritorio(), serie, numero);
        nClientDataSet.Delete();
        nShowMessage(QString("Nota %1 %2 cancelada. Os seus recibos podem ser faturados de novo.").arg(serie).arg(numero));
    }
    void Listar() override
    {
        TnLocListaConsultarNotaFiscal lista;
        Configurar(lista);
        lista.NumeroFinalNotaServ = Param("pNumeroFinal").AsInteger();
        Mostrar(lista);
    }
};
N_CLASSE(TnLocDPListarNotasServico);

class TnLocDPInformeRendimentos : public TnAnual {
    void Listar() override
    {
        TnDimob dimob;
        Configurar(dimob);
        dimob.GerarLocacao = true;
        dimob.ExecutarInforme();
        Avisar(dimob);
        // The code separates owners of the same name; by name alone, the records of two of them
        // could alternate in the list.
        dimob.ListaRendimentos.SortList([](const TFichaRendimento &a, const TFichaRendimento &b) {
            const nDimob::TPessoa &x = a.DadosContrato.Proprietario, &y = b.DadosContrato.Proprietario;
            return std::tie(x.Nome, x.Codigo) < std::tie(y.Nome, y.Codigo);
        });
        for (const TFichaRendimento &ficha : dimob.ListaRendimentos)
            MostrarMeses(ficha, [](const TRendimento &r) {
                // The tenant is read from the entry of the month and not from the contract, as the
                // declaration below does.
                return TnValores{{"OUTRO", r.Inquilino.Nome},
                                 {"INSCOUTRO", r.Inquilino.InscFederal},
                                 {"ENDERECO", r.Inquilino.Endereco.EnderecoCompleto}};
            });
    }
};
N_CLASSE(TnLocDPInformeRendimentos);

class TnLocDPDimob : public TnAnual {
    static TnValores Comuns(const char *ficha, int64_t sequencia, TDateTime data, const QString &outro, const QString &inscricao,
                            const QString &tipoImovel, const TEndereco &e)
    {
        return {{"FICHA", ficha},
                {"SEQUENCIA", sequencia},
                {"DATA", data},
                {"OUTRO", outro},
                {"INSCOUTRO", inscricao},
                {"TIPOIMOVEL", tipoImovel},
                {"ENDERECO", e.EnderecoCompleto},
                {"CEP", e.CEP},
                {"CODIGOMUNICIPIO", e.CodigoMunicipio},
                {"UF", e.UF}};
    }

    void Listar() override
    {
        TnDimob dimob;
        Configurar(dimob);
        dimob.GerarLocacao = Param("pLocacao").AsBoolean();
        dimob.GerarVendaIntermediacao = Param("pIntermediacao").AsBoolean();
        dimob.GerarVendaIncorporacao = Param("pIncorporacao").AsBoolean();
        dimob.Executar();
        Avisar(dimob);
        QStringList semData;
        // A contract can come up in several records, for instance one for each owner, so its
        // number is collected once.
        for (const TFichaRendimento &ficha : dimob.ListaRendimentos)
            if (const QString contrato = QString::number(ficha.DadosContrato.NumeroContrato);
                !ficha.DadosContrato.DataContrato && !semData.contains(contrato))
                semData << contrato;
        if (!semData.isEmpty())
            Msg(ntMsgAviso, "Falta a data da assinatura, nas vigências destes contratos: " + semData.join(", ") + '.');
        // A sale can fill several rows; the set names it once and sorts the warnings by its code.
        std::set<int64_t> semValor;
        const auto conferir = [&](const auto &v) {
            if (v.ValorVenda == 0)
                semValor.insert(v.CodigoVenda);
        };
        for (const TDadosVendaInterm &v : dimob.ListaVendaInterm)
            conferir(v);
        for (const TDadosVendaIncorp &v : dimob.ListaVendaIncorp)
            conferir(v);
        for (const int64_t venda : semValor)
            Msg(ntMsgAviso,
                QString("A venda %1 sai com o valor 0: confira os seus vendedores, compradores e participações, e o valor dos imóveis.")
                    .arg(venda));
        for (const TFichaRendimento &ficha : dimob.ListaRendimentos)
            MostrarMeses(ficha, [&c = ficha.DadosContrato](const TRendimento &) {
                // The entry of the month isn't used: these columns repeat the contract's data in
                // each month. c refers to ficha, which outlives the call of MostrarMeses.
                return Comuns("Locação", c.SequenciaLocacao, c.DataContrato, c.Inquilino.Nome, c.Inquilino.InscFederal, c.Imovel.TipoImovel,
                              c.Imovel.Endereco);
            });
        for (const TDadosVendaInterm &v : dimob.ListaVendaInterm)
            Incluir(Comuns("Intermediação", v.SequencialVenda, v.DataVenda, v.NomeComprador, v.CPFCNPJComprador, v.TipoImovel, v.Endereco),
                    {{"CONTRATO", v.NumeroContrato},
                     {"NOME", v.NomeVendedor},
                     {"INSCFEDERAL", v.CPFCNPJVendedor},
                     {"VALOR", v.ValorVenda},
                     {"COMISSAO", v.ValorComissao}});
        // Here the seller's name comes from the declaration's own header and not from the sale,
        // and the amount received takes the place of a commission.
        for (const TDadosVendaIncorp &v : dimob.ListaVendaIncorp)
            Incluir(Comuns("Incorporação", v.SequencialVenda, v.DataVenda, v.NomeComprador, v.InscFedComprador, v.TipoImovel, v.Endereco),
                    {{"CONTRATO", v.NumeroContrato},
                     {"NOME", dimob.DadosIniciais.Locadora.Nome},
                     {"INSCFEDERAL", v.InscFedEmpresa},
                     {"VALOR", v.ValorVenda},
                     {"RECEBIDO", v.ValorRecebido}});
    }
};
N_CLASSE(TnLocDPDimob);

}
