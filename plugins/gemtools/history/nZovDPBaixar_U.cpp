/*
 * Lets the user set or clear closing dates in a grid and saves them in one transaction. The two
 * derived classes supply the table, the names and the modules to refresh, while TnBaixar does the
 * loading, marking and saving. Carregar fills the grid, edits mark rows by comparing two texts,
 * and actGravarExecute takes the marked rows to the registry module one by one. For
 * establishments, DepoisGravar also keeps the company's history in line, inside the same
 * transaction.
 */
#include "nDMClientDataSet.h"
#include "nDMPowerParamGrid.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QScopeGuard>

namespace nZovDPBaixar_U {

// Codigo serves as column, grid field and, with a "p" in front, parameter name: CodigoSocio is
// filtered by pCodigoSocio.
struct TnBaixa {
    QString Tabela, Codigo, Nome, Data, Aba, Falha;
    QStringList Atualizar; ///< open modules that show the date; the first is the registry that writes it
};

/// Sets or clears the closing date of many records in a grid. All of them are saved, or none.
class TnBaixar : public TnDMPowerParamTab {
public:
    explicit TnBaixar(TnBaixa baixa) : baixa(std::move(baixa)) {}

    void DataModuleCreate() override
    {
        ActionGravar = ActionCancelar = true;
        nDBGrid.ReadOnly = nDBGrid.Ordenar = nDBGrid.Pesquisa = false;
        nDBGrid.OnDrawColumnCell = [this](const TField &, TnEstiloCelula &estilo) {
            constexpr int Verde = 0x008000;
            if (Alterada())
                estilo.Texto = Verde;
        };
        // Clears the date and leaves the row in place. The comma expression returns true, so the
        // key counts as handled.
        nDBGrid.OnKeyDown = [this](const QString &tecla) { return tecla == "Ctrl+Del" && (DeletarGrid(), true); };
        for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
            nClientDataSet.Fields(i).Definicao.ReadOnly = &nClientDataSet.Fields(i) != &Data();
        nClientDataSet.SetIndexFieldNames("CodigoEmpresa;" + baixa.Codigo);
        // The user can't add or remove rows, but Carregar must, and it raises carregando for that
        // time.
        nClientDataSet.BeforeInsert = nClientDataSet.BeforeDelete = [this](auto &) {
            if (!carregando)
                Abort();
        };
        // TemAlteracao holds the date as last posted and DadoBanco the date as loaded, both as
        // text. A row counts as changed while they differ, so a date typed into an empty cell and
        // then cleared again leaves nothing to save.
        nClientDataSet.BeforePost = [this](auto &grade) { grade["TemAlteracao"] = Data().AsString(); };
        nClientDataSet.AfterEdit = [this](auto &) { SetTemAlteracao(true); };
        nClientDataSet.AfterPost = nClientDataSet.AfterCancel = [this](auto &) {
            if (!carregando)
                SetTemAlteracao(AlgumaAlterada());
        };
    }

    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        form.Tamanho = {760, 480}; // the rows come after the window has its size
    }
    void Executar() override
    {
        Carregar();
        if (Abas().empty())
            CriarTab(baixa.Aba);
    }
    void actCancelarExecute() override { Carregar(); }
    void actGravarExecute() override
    {
        // Ends an edit still open in the grid, so the last date typed is part of the save.
        nClientDataSet.CheckBrowseMode();
        Progresso().MostrarSimples();
        try {
            TnTransacao transacao;
            const auto cadastro = ExigirDMNovo<TnDMClientDataSet>(baixa.Atualizar.first());
            cadastro->SetImportacao(true); // no question may wait while the transaction is open
            // Unchanged rows are passed over, and so are rows the registry no longer finds. An
            // exception in any row skips the commit and the reload, so the grid keeps what was
            // typed.
            for (nClientDataSet.First(); !nClientDataSet.Eof(); nClientDataSet.Next())
                if (Alterada() && cadastro->BuscarRegistro(Chave()))
                    Gravar(*cadastro);
            transacao.Commit();
        } catch (const Exception &erro) {
            throw Exception(baixa.Falha + "\r\n" + erro.Message());
        }
        // Comes after the commit, so the open modules read the stored dates. Carregar then takes
        // those dates as the new basis for comparison.
        for (const QString &classe : baixa.Atualizar)
            AtualizarDM(classe);
        Carregar();
    }

protected:
    QString PerguntaAoListar() const override { return PerguntaAoSair(); }
    virtual void DepoisGravar(TDateTime /*anterior*/, TDateTime /*nova*/) {}
    VariantList Chave() const { return {nClientDataSet["CodigoEmpresa"].AsVariant(), nClientDataSet[baixa.Codigo].AsVariant()}; }

private:
    TField &Data() const { return nClientDataSet[baixa.Data]; }
    bool Alterada() const { return nClientDataSet["TemAlteracao"].AsString() != nClientDataSet["DadoBanco"].AsString(); }
    bool AlgumaAlterada() const
    {
        bool alguma = false;
        nClientDataSet.EmTodas([&] { alguma |= Alterada(); });
        return alguma;
    }
    void DeletarGrid()
    {
        if (nClientDataSet.IsEmpty())
            return;
        nClientDataSet.Edit();
        Data().Clear();
        nClientDataSet.Post();
    }

    // An open end is stored as the date DataFinalAberta and shown as blank. Gravar makes the
    // opposite conversion.
    static Variant DataMostrada(const Variant &gravada) { return gravada.AsDateTime() == DataFinalAberta() ? Variant() : gravada; }

    void Carregar()
    {
        const auto linhas = ExecutarSQL(
            QString("select CodigoEmpresa, %1, %2, %3 from %4 where 0 = 0 ").arg(baixa.Codigo, baixa.Nome, baixa.Data, baixa.Tabela)
            + FiltroInclusion("CodigoEmpresa", Param("pCodigoEmpresa").AsString())
            + FiltroInclusion(baixa.Codigo, Param("p" + baixa.Codigo).AsString()));
        carregando = true;
        // Lowers the flag even if loading throws; left up, it would let the user insert and delete
        // rows.
        const auto fim = qScopeGuard([this] { carregando = false; });
        nClientDataSet.Cancel();
        nClientDataSet.EmptyDataSet();
        for (; !linhas->Eof(); linhas->Next()) {
            const auto valor = [&](int coluna) { return linhas->Fields(coluna).AsVariant(); };
            const Variant data = DataMostrada(valor(3));
            nClientDataSet.AppendRecord({valor(0), valor(1), valor(2), data, data.AsString()});
        }
        nClientDataSet.First();
        SetTemAlteracao(false);
    }

    void Gravar(TnDMClientDataSet &cadastro)
    {
        const TDateTime anterior = cadastro.Campo(baixa.Data).AsDateTime(),
                        nova = Data().IsNull() ? DataFinalAberta() : Data().AsDateTime();
        // Compares the registry's present date with the one this grid loaded. If the cell was
        // loaded blank and someone has since closed the record, the texts differ and the whole
        // batch stops instead of overwriting that date.
        if (DataMostrada(cadastro.Campo(baixa.Data).AsVariant()).AsString() != nClientDataSet["DadoBanco"].AsString())
            throw Exception(
                QString("%1: a data foi alterada por outra pessoa. Execute de novo.").arg(nClientDataSet[baixa.Nome].AsString()));
        TnEdicao edicao(cadastro.nClientDataSet);
        cadastro.Campo(baixa.Data) = nova;
        edicao.Post();
        DepoisGravar(anterior, nova);
    }

    const TnBaixa baixa;
    bool carregando = false;
};

class TnZovDPBaixarSocio : public TnBaixar {
public:
    TnZovDPBaixarSocio()
        : TnBaixar({"SOCIO",
                    "CodigoSocio",
                    "NomeSocio",
                    "DataFimSocio",
                    "Baixa de Sócios",
                    "Erro ao gravar baixas de sócios no banco de dados!",
                    {"TnZovDMSocio", "TnZovDCSocio"}})
    {}
};

/// A closing is also an event of the company's history, which goes when the establishment opens again or closes on another day.
class TnZovDPBaixarEstab : public TnBaixar {
public:
    TnZovDPBaixarEstab()
        : TnBaixar({"ESTAB",
                    "CodigoEstab",
                    "NomeEstab",
                    "DataEncerAtiv",
                    "Baixa de Filiais",
                    "Erro ao gravar baixas de filiais no banco de dados!",
                    {"TnZovDMEstab", "TnZovDCEstab", "TnZovDMEmpresa", "TnZovDCEmpresa", "TnZovDMHistoricoEmpresa"}})
    {}

private:
    // The try covers the whole body, so a failure to open the history is reported too. The
    // rethrown exception reaches actGravarExecute before its commit, which keeps date and history
    // together.
    void DepoisGravar(TDateTime anterior, TDateTime nova) override
    try {
        constexpr int Encerramento = 4, NaoSeAplica = 4;
        const VariantList chave = Chave();
        const auto historico = ExigirDMNovo<TnDMClientDataSet>("TnZovDMHistoricoEmpresa");
        historico->SetEscolha("CODIGOEMPRESA", chave[0]);
        historico->SetEscolha("CODIGOESTAB", chave[1]);
        historico->nClientDataSetOpen();
        TnClientDataSet &eventos = historico->nClientDataSet;
        const auto encerrouEm = [&](TDateTime data) { return eventos.Locate("DATAEVENTO;TIPOEVENTO", VariantList{data, Encerramento}); };
        // Locate moves to the row that Delete then removes. The old event has to go first: when a
        // closing moves from 30 November back to 31 October, the history would refuse October as
        // earlier than its last event.
        if (nova != anterior && encerrouEm(anterior))
            eventos.Delete();
        // A reopened establishment needs no event, and one already recorded for that day isn't
        // repeated.
        if (nova == DataFinalAberta() || encerrouEm(nova))
            return;
        TnEdicao edicao(eventos, TnEdicao::Nova);
        eventos["DATAEVENTO"] = nova;
        eventos["TIPOEVENTO"] = Encerramento;
        eventos["MOTIVO"] = NaoSeAplica;
        edicao.Post();
    } catch (const Exception &erro) {
        throw Exception("Erro ao gravar o Histórico de Baixa!\r\n" + erro.Message());
    }
};

N_CLASSE(TnZovDPBaixarSocio);
N_CLASSE(TnZovDPBaixarEstab);

}
