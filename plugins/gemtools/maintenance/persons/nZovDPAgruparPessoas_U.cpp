// Doubles among suppliers and customers are merged, and their accounts with them.
#include "nComandosDoGrid.h"
#include "nDMPowerParamGrid.h"
#include "nNumerosLctoCtb.h"
#include "nSemControles.h"
#include "nTransacao.h"
#include "nZovManutencao.h"

namespace nZovDPAgruparPessoas_U {

using namespace nZovManutencao;

bool ConfirmaAgrupamento(TnDMPowerParam &processo, const char *quem)
{
    // The verb stays at its default, so the first buttons say "excluir"; on a refusal processo
    // already has its message when this returns false.
    return ConfirmaDuasVezes(
        processo,
        QString("Você excluirá todos os dados %1 de Origem DE TODOS OS MÓDULOS.\r\nOs dados serão transferidos ao "
                "Fornecedor/Cliente Destino. Esta operação é irreversível. Confirma??")
            .arg(quem),
        "Esta operação é irreversível, realizar BACKUP antes da confirmação.\r\nSe os dados devem realmente ser agrupados, confirme!!!");
}

/// Runs another process, which is made at the first call, and takes over its warnings.
void ExecutarOutro(TnDMPowerParam &processo, TnDMPtr<TnDMPowerParam> &outro, const char *classe,
                   std::initializer_list<std::pair<const char *, Variant>> parametros)
{
    // The caller keeps the pointer, so one instance, with the plan of tables it has made, serves
    // later calls; hence the parameters are set again each time.
    if (!outro)
        outro = ExigirDMNovo<TnDMPowerParam>(classe);
    for (const auto &[nome, valor] : parametros)
        outro->Param(nome) = valor;
    outro->Executar();
    for (const auto &mensagem : outro->Mensagens.Itens())
        if (mensagem->Tipo == ntMsgAviso)
            processo.Msg(ntMsgAviso, mensagem->Texto);
}

// Merges one account of a company's chart into another of the same company. It runs from its own
// form or, without one and without a question, from TnZovDPAgruparPessoas for the accounts of two
// persons being merged.
class TnZovDPAgruparContas : public TnDPComTabelas {
public:
    void Executar() override
    {
        if (Form()
            && !Confirma(
                "Tudo o que está na conta de origem passa à de destino, e a de origem é excluída. Esta operação é irreversível. Confirma?"))
            return;
        TravarEmpresaCtb(Param("pCodigoEmpresa").AsInteger());
        ExecutarTabelas(false);
        ProdutosMudaram(); // they name accounts
    }

private:
    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("PLANOESPEC", true);
        tabelas.SaldosPelosGatilhos();
        NaoMisturarLinhas(tabelas, "PATTABELACTBLCTO");
        NaoMisturarRateios(tabelas);
        // The hook reads the parameters when it runs, since one plan serves many pairs of
        // accounts; captured at planning, the first pair would be repeated.
        tabelas.AntesExecutar = [this] {
            SeguirContasNoFinanceiro(Param("pCodigoEmpresa").AsInteger(),
                                     {{Param("pContaOrigCtb").AsInteger(), Param("pContaDesCtb").AsInteger()}});
        };
    }
    void Filtrar(TnCopiarTabelas &tabelas) const override
    {
        // The company is the same on both sides, so only the account changes: with company 5,
        // origin 150 and destination 210, rows of (5, 150) go to (5, 210).
        tabelas.SetarValorFiltro("CODIGOEMPRESA", Param("pCodigoEmpresa").AsInteger(), Param("pCodigoEmpresa").AsInteger());
        tabelas.SetarValorFiltro("CONTACTB", Param("pContaOrigCtb").AsInteger(), Param("pContaDesCtb").AsInteger());
    }
};
N_CLASSE(TnZovDPAgruparContas);

// Merges one person into another. The plan starts at PESSOA, and a hook before it completes the
// destination's contacts and merges the accounts while the rows of both persons can still be read.
// Without a form, as when the list below runs it, Executar doesn't refresh the caches but leaves
// that to the caller.
class TnZovDPAgruparPessoas : public TnDPComTabelas {
public:
    void ValidarDado() override
    {
        TnDPComTabelas::ValidarDado();
        if (Origem() == Destino())
            throw EnParam("pCodigoDestino", "O Fornecedor/Cliente de origem e destino devem ser diferentes!");
        for (const char *parametro : {"pCodigoOrigem", "pCodigoDestino"})
            if (!PegarTemRegistro("PESSOA", "CODIGOPESSOA = :PESSOA", {Param(parametro).AsInteger()}))
                throw EnParam(parametro, QString("O Fornecedor/Cliente %1 não existe.").arg(Param(parametro).AsString()));
        // Asked last, when both codes have proved to exist, so nobody confirms a merge that would
        // be rejected.
        if (Form() && !ConfirmaAgrupamento(*this, "deste Fornecedor/Cliente"))
            Abort();
    }
    void Executar() override
    {
        try {
            ExecutarTabelas(false);
        } catch (...) {
            Mensagens.Clear(); // they tell of what is undone now
            throw;
        }
        if (Form()) { // whoever merges many refreshes once
            PessoasMudaram();
            MsgTree(ntMsgConfirmacao, "Processo concluído");
        }
    }

private:
    /// Where persons have their accounts: in each company, or in each standard group.
    struct TnContas {
        const char *Tabela, *Dono;
        const char *Empresas; ///< that take their accounts from an owner and have this one in their chart
    };
    // The company's own accounts must stay first, as AgruparContas knows them by the address of
    // this element. The second query finds the group a company uses: its own in CFGPLANOESPEC or,
    // if that is null, the one of its standard chart. Both queries take the owner, then the
    // account.
    static constexpr TnContas Lugares[] = {
        {"PESSOACONTACTB", "CODIGOEMPRESA", "select CODIGOEMPRESA from PLANOESPEC where CODIGOEMPRESA = :DONO and CONTACTB = :CONTA"},
        {"GRUPESSOACONTACTB", "CODIGOGRUPESSOA",
         "select G.CODIGOEMPRESA from CFGEMPRESAGEM G join PLANOESPEC E on E.CODIGOEMPRESA = G.CODIGOEMPRESA "
         "left join CFGPLANOESPEC P on P.CODIGOEMPRESA = G.CODIGOEMPRESA left join CFGEMPRESACTB C on C.CODIGOEMPRESA = G.CODIGOEMPRESA "
         "left join CFGPLANOPADRAO S on S.CODIGOPADRAO = C.CODIGOPADRAO where G.USAGRUPESSOAPADRAO = '1' and "
         "coalesce(P.CODIGOGRUPESSOA, S.CODIGOGRUPESSOA) = :DONO and E.CONTACTB = :CONTA order by 1"}};

    int64_t Origem() const { return Param("pCodigoOrigem").AsInteger(); }
    int64_t Destino() const { return Param("pCodigoDestino").AsInteger(); }
    void Filtrar(TnCopiarTabelas &tabelas) const override { tabelas.SetarValorFiltro("CodigoPessoa", Origem(), Destino()); }
    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("PESSOA", true);
        tabelas.AddValor("DUPLICATAENT");
        // AgruparContas has been through these two tables before rows can collide there, so the
        // handler has nothing to do.
        for (const TnContas &lugar : Lugares)
            tabelas.ProcurarEntity(lugar.Tabela)->OnKeyViolation = [](auto &) {};
        tabelas.AntesExecutar = [this] {
            CompletarContatos();
            for (const TnContas &lugar : Lugares)
                AgruparContas(lugar);
        };
    }

    /// Of two doubles, one often has the phone and the other the e-mail.
    void CompletarContatos() const
    {
        const char *daPessoa = "CODIGOPESSOA = :PESSOA";
        const auto falta = [](const Variant &valor) { return QStringList{"", "0"}.contains(valor.AsString().trimmed()); };
        // Area code and number stay together: the number, named first, decides for both, so a
        // destination that has a number keeps its own area code even if that is empty.
        for (const QString colunas : {"EMAIL", "PAGINAINTERNET", "NUMEROFONE, DDDFONE"}) {
            // The extra 0 makes the answer a list even where a single column is asked for, so that
            // [0] works for each group.
            const Variant deles = PegarValorCampo("PESSOA", colunas + ", 0", daPessoa, {Origem()}),
                          seus = PegarValorCampo("PESSOA", colunas + ", 0", daPessoa, {Destino()});
            const QStringList nomes = colunas.split(", ");
            for (qsizetype i = 0; falta(seus[0]) && !falta(deles[0]) && i < nomes.size(); ++i)
                UpDateValorCampo("PESSOA", nomes[i], deles[size_t(i)], daPessoa, {Destino()});
        }
    }

    void AgruparContas(const TnContas &lugar)
    {
        const auto donos =
            ExecutarSQL(QString("select %1 from %2 where CODIGOPESSOA = :PESSOA order by 1").arg(lugar.Dono, lugar.Tabela), {Origem()});
        for (; !donos->Eof(); donos->Next()) {
            const int64_t dono = donos->Fields(0).AsInteger();
            // A company that uses a standard group takes its accounts from there, and they are
            // dealt with through GRUPESSOACONTACTB. The comparison of addresses needs lugar to be
            // a reference into Lugares, not a copy.
            if (&lugar == Lugares && PegarTemRegistro("CFGEMPRESAGEM", "CODIGOEMPRESA = :EMPRESA and USAGRUPESSOAPADRAO = '1'", {dono}))
                continue;
            for (const char *coluna : {"CONTACTBCLI", "CONTACTBFOR"})
                AgruparConta(lugar, dono, coluna);
        }
    }

    // Handles one column, customer or supplier, for one owner. With origin 150 and destination 0,
    // the destination just gets 150; with 150 and 210, account 150 is to be merged into 210 in
    // each company concerned; with origin 0 or equal codes nothing is done.
    void AgruparConta(const TnContas &lugar, int64_t dono, const char *coluna)
    {
        const QString daPessoa = QString("%1 = :DONO and CODIGOPESSOA = :PESSOA").arg(lugar.Dono);
        // Read afresh for each column, because merging the customer's account may already have
        // changed the supplier's.
        const int64_t de = PegarValorCampo(lugar.Tabela, coluna, daPessoa, {dono, Origem()}).AsInteger(),
                      para = PegarValorCampo(lugar.Tabela, coluna, daPessoa, {dono, Destino()}).AsInteger();
        if (de == 0 || de == para)
            return;
        if (para == 0) {
            UpDateValorCampo(lugar.Tabela, coluna, de, daPessoa, {dono, Destino()});
            return;
        }
        const auto deOutros = [&](int64_t conta, int64_t pessoa) {
            Msg(ntMsgAviso,
                QString("A conta %1 do Fornecedor/Cliente %2 também é usada por outros e não foi agrupada.").arg(conta).arg(pessoa));
        };
        // Another person of the same owner with this account stops the merge, as their postings
        // would move too. The destination counts as well: if its other column has the origin's
        // account, that account is left alone.
        if (PegarTemRegistro(
                lugar.Tabela,
                QString("%1 = :DONO and CODIGOPESSOA <> :PESSOA and (CONTACTBCLI = :CONTA or CONTACTBFOR = :CONTA)").arg(lugar.Dono),
                {dono, Origem(), de}))
            return deOutros(de, Origem());
        for (const auto empresas = ExecutarSQL(lugar.Empresas, {dono, de}); !empresas->Eof(); empresas->Next()) {
            const int64_t empresa = empresas->Fields(0).AsInteger();
            // Checked per company, since a group serves several: where either account is also a
            // bank's or a posting table's, that company is left out with a warning and the loop
            // goes on to the next.
            const std::set<int64_t> deTodos = ContasComOutroUso(Tabelas().Grafo(), empresa);
            if (deTodos.contains(de))
                deOutros(de, Origem());
            else if (deTodos.contains(para))
                deOutros(para, Destino());
            else
                ExecutarOutro(*this, agruparContas, "TnZovDPAgruparContas",
                              {{"pCodigoEmpresa", empresa}, {"pContaOrigCtb", de}, {"pContaDesCtb", para}});
        }
    }

    TnDMPtr<TnDMPowerParam> agruparContas;
};
N_CLASSE(TnZovDPAgruparPessoas);

/// Lists the persons that share a registration, each beside the first one of it, and merges the pairs that stay marked.
class TnZovDPAgruparPessoasGeral : public TnDMPowerParamTab, public IComandosDoGrid {
public:
    void DataModuleCreate() override
    {
        ActionGravar = MsgTreeExibir = true;
        nDBGrid.ReadOnly = nClientDataSet.nLogChanges = false;
        // Only the first field, the mark Gerar, can be edited.
        for (int i = 1; i < nClientDataSet.FieldCount(); ++i)
            nClientDataSet.Fields(i).Definicao.ReadOnly = true;
        nClientDataSet.SetIndexFieldNames("PessoaOrigem");
        // The grid can't add pairs, while Buscar can, because it appends with the controls
        // disabled.
        nClientDataSet.BeforeInsert = [](TnClientDataSet &pares) {
            if (!pares.ControlsDisabled())
                throw Exception("Não é permitido incluir registro nesta tabela!");
        };
        nClientDataSet.AfterEdit = [this](auto &) {
            mexeu = true;
            SetTemAlteracao(true);
        };
    }
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDMPowerParamTab::DepoisConfigurar(form);
        form.CriarToolButton("Marcar Todos Para Sim", {}, {}, [this] { Marcar("1"); });
        form.CriarToolButton("Marcar Todos Para Não", {}, {}, [this] { Marcar("0"); });
    }
    std::vector<TnItemPopup> PopupMenu() override
    {
        return {{"Gravar Alterações", "F4", [this] { GravarPeloUsuario(); }},
                {"Marcar Todos Para Sim", {}, [this] { Marcar("1"); }},
                {"Marcar Todos Para Não", {}, [this] { Marcar("0"); }}};
    }
    bool nDBGridKeyDown(const TnTeclaGrid &) override { return false; }
    bool nDBGridKeyUp(const TnTeclaGrid &) override { return false; }

    void Executar() override
    {
        Progresso().MostrarTexto("Buscando Fornecedores/Clientes...");
        Buscar();
        nClientDataSet.First();
        if (Abas().empty())
            CriarTab("Fornecedores/Clientes");
        // The list counts as changed at once, so that the suggested marks can be saved untouched;
        // mexeu is cleared last and tells separately whether marks were changed since.
        SetTemAlteracao(true);
        mexeu = false;
    }

    void actGravarExecute() override
    {
        // Posts a row still being edited, whose mark would otherwise be missed.
        nClientDataSet.CheckBrowseMode();
        if (!ConfirmaAgrupamento(*this, "destes Fornecedores/Clientes"))
            return;
        int agrupados = 0;
        // Used on both ways out: pairs merged before an error are still reported and the caches
        // refreshed. Agrupar counts by reference for that, since a return value would be lost with
        // the exception.
        const auto contar = [&] {
            if (agrupados > 0)
                MsgTree(ntMsgConfirmacao, QString("Foram agrupado: %1").arg(agrupados));
            PessoasMudaram();
        };
        try {
            Agrupar(agrupados);
        } catch (...) {
            contar();
            throw;
        }
        contar();
        SetTemAlteracao(false);
    }

protected:
    QString PerguntaAoListar() const override { return mexeu ? PerguntaAoSair() : QString(); }

private:
    void Buscar()
    {
        // The order picks the destination: within a registration the lowest SEQUENCIA, then the
        // lowest code, comes first.
        const auto pessoas = ExecutarSQL("select CODIGOPESSOA, NOMEPESSOA, INSCRFEDERAL from PESSOA where PRODUTRURAL = '0' and "
                                         + FiltroPessoas(*this) + " order by INSCRFEDERAL, SEQUENCIA, CODIGOPESSOA");
        const TnSemControles semControles(nClientDataSet);
        nClientDataSet.EmptyDataSet();
        std::map<QString, VariantList> primeiras;
        for (; !pessoas->Eof(); pessoas->Next()) {
            const QString inscricao = pessoas->Fields(2).AsString();
            // With 3, 8 and 12 sharing a registration, in this order, 3 only enters the map and
            // the rows are 8 to 3 and 12 to 3. So no destination is also an origin, and the pairs
            // can be merged in any order. Persons with an empty registration are paired as well,
            // but start unmarked.
            const VariantList pessoa{pessoas->Fields(0).AsVariant(), pessoas->Fields(1).AsVariant(), inscricao};
            // Without a registration nothing says that two persons are the same.
            if (const auto [primeira, nova] = primeiras.try_emplace(inscricao, pessoa); !nova)
                nClientDataSet.AppendRecord({TemInscricao(inscricao) ? "1" : "0", pessoa[0], pessoa[1], inscricao, primeira->second[0],
                                             primeira->second[1], inscricao});
        }
    }

    /// Those without a registration are marked one by one only.
    void Marcar(const QString &valor)
    {
        nClientDataSet.ForEach([&] {
            if (valor == "1" && !TemInscricao(nClientDataSet["InscOrigem"].AsString()))
                return;
            nClientDataSet.Edit();
            nClientDataSet["Gerar"] = valor;
            nClientDataSet.Post();
        });
    }

    /// A transaction for each pair.
    void Agrupar(int &agrupados)
    {
        constexpr char Agrupando[] = "Agrupando Fornecedores/Clientes...";
        TnDMPtr<TnDMPowerParam> agrupar;
        Progresso().ConfigurarProgressoTotal(nClientDataSet, Agrupando);
        TnTransacoesJuntas juntas;
        nClientDataSet.ForEach([&] {
            // Called before the checks, so for skipped pairs too; Concluir closes the last one
            // after the loop, and an exception leaves without it.
            juntas.Proxima();
            const int64_t origem = nClientDataSet["CodigoOrigem"].AsInteger(), destino = nClientDataSet["CodigoDestino"].AsInteger();
            Progresso().IncProgressoTotal(QString("%1%2 -> %3").arg(Agrupando).arg(origem).arg(destino));
            // Pairs stay listed after they were merged.
            if (nClientDataSet["Gerar"].AsString() != "1" || !PegarTemRegistro("PESSOA", "CODIGOPESSOA = :PESSOA", {origem}))
                return;
            ExecutarOutro(*this, agrupar, "TnZovDPAgruparPessoas", {{"pCodigoOrigem", origem}, {"pCodigoDestino", destino}});
            ++agrupados;
        });
        juntas.Concluir();
    }

    bool mexeu = false; ///< the person has changed marks since the persons were listed
};
N_CLASSE(TnZovDPAgruparPessoasGeral);

}
