// A company gets another code, is deleted, or is merged into another one.
#include "nLogDebug.h"
#include "nNumerosLctoCtb.h"
#include "nUtil.h"
#include "nZovContasAgrupadas.h"
#include "nZovDPComEmpresa.h"
#include "neSocialUtil.h"

namespace nZovDPEmpresas_U {

using namespace nZovManutencao;

const QString DaEmpresa = "CODIGOEMPRESA = :EMPRESA";

// Common ground of the three company operations. A derived class says in Planejar what happens to
// the tables and in Executar what is checked and asked; Processar runs the work.
class TnDPEmpresa : public TnDPComEmpresa {
protected:
    int64_t Origem() const { return Param("CodigoEmpresa").AsInteger(); }
    // A form without a destination, as for a deletion, gives the origin itself, so that Filtrar
    // and Travar work there too.
    int64_t Destino() const { return ParamExists("CodigoEmpresaDest") ? Param("CodigoEmpresaDest").AsInteger() : Origem(); }
    void Filtrar(TnCopiarTabelas &tabelas) const override { tabelas.SetarValorFiltro("CodigoEmpresa", Origem(), Destino()); }

    void ExigirDiferentes() const
    {
        if (Origem() == Destino())
            throw EnParam("CodigoEmpresaDest", "A Empresa origem e destino devem ser diferentes!");
    }
    /// Stations that post for them wait until the run ends.
    void Travar() const
    {
        // The lower code is locked first whatever the direction: runs from 3 to 8 and from 8 to 3
        // both start with 3, so neither holds what the other waits for.
        TravarEmpresaCtb(std::min(Origem(), Destino()));
        TravarEmpresaCtb(std::max(Origem(), Destino()));
    }
    // Turns the eSocial trigger off around the work and on again whether it succeeds or throws.
    // What follows the try block is reached on success alone, so a failed run neither refreshes
    // the data modules nor drops the user's choice.
    void Processar(const std::function<void()> &executar, bool manterOrigem = false)
    {
        eSocialUtil().DesabilitarGatilhoeSocialTransacao();
        try {
            executar();
        } catch (...) {
            eSocialUtil().HabilitarGatilhoeSocialTransacao();
            throw;
        }
        eSocialUtil().HabilitarGatilhoeSocialTransacao();
        for (const char *classe : {"TnZovDCEmpresa", "TnZovDMEmpresa"})
            AtualizarDM(classe);
        ProdutosMudaram();
        if (!manterOrigem)
            Esquecer(Origem());
        MsgTree(ntMsgConfirmacao, "Processo concluído");
    }
};

// Moves everything to a code that no company has yet; a code in use is refused here, as joining
// two companies takes the merge.
class TnZovDPTrocarEmpresa : public TnDPEmpresa {
public:
    void Executar() override
    {
        ExigirDiferentes();
        if (PegarTemRegistro("EMPRESA", DaEmpresa, {Destino()}))
            throw EnParam("CodigoEmpresaDest", "Empresa destino já existente. Favor escolher outro código!");
        if (Confirma("Confirma Troca de Código?"))
            Processar([this] { TrocarCodigo({Origem()}, {Destino()}); });
    }

private:
    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("EMPRESA");
        tabelas.SaldosPelosGatilhos();
        SeguirAvisos(tabelas, {"CODIGOEMPRESA"});
        // The lock comes before the first deletion. LimparAvisosDoDestino finds its rows through
        // the AVISO entity that SeguirAvisos has added above.
        tabelas.AntesExecutar = [this] {
            Travar();
            LimparAvisosDoDestino();
        };
    }
};
N_CLASSE(TnZovDPTrocarEmpresa);

class TnZovDPExcluirEmpresa : public TnDPEmpresa {
public:
    /// The company that one works on is hardly the one to delete: it has to be named.
    void DepoisConfigurar(TnFormulario &form) override
    {
        TnDPEmpresa::DepoisConfigurar(form);
        Campo("CodigoEmpresa").Clear();
    }
    void Executar() override
    {
        // Zero stands for no company named, which is how the form starts because DepoisConfigurar
        // clears the field.
        if (Origem() == 0)
            throw EnParam("CodigoEmpresa", "Informe a empresa.");
        if (!ConfirmaExclusaoDe(*this, "todos os dados desta empresa DE TODOS OS MÓDULOS", NomeDe({Origem()})))
            return;
        Processar([this] { ExecutarTabelas(true); });
        Campo("CodigoEmpresa").Clear();
    }

private:
    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("EMPRESA");
        // Without a destination both calls in Travar name the company being deleted.
        tabelas.AntesExecutar = [this] { Travar(); };
    }
};
N_CLASSE(TnZovDPExcluirEmpresa);

// Merges one company into another. Planejar attaches handlers that pick a code for each incoming
// row while the tables run, and dados remembers what they have given out, so that two rows don't
// end up with the same new code.
class TnZovDPAgruparEmpresa : public TnDPEmpresa {
public:
    void Executar() override
    {
        ExigirDiferentes();
        if (!ConfirmaAgrupar({Origem()}, {Destino()}))
            return;
        // Codes and counters of an earlier run must not carry over: they may belong to another
        // pair of companies.
        dados = {};
        Processar(
            [this] {
                // The messages below read dados.Contas, which AntesExecutar creates during this
                // call, and they appear after Agrupar has committed.
                Agrupar({Origem()}, {Destino()}, !ExcluirOrigem());
                if (const QStringList &renumeradas = dados.Contas->Renumeradas(); !renumeradas.isEmpty())
                    Msg(ntMsgAviso,
                        "Contas da origem cujo código era de outra no destino, com o código que receberam: " + renumeradas.join("; "));
                if (const QStringList &outras = dados.Contas->ComOutroNome(); !outras.isEmpty())
                    Msg(ntMsgAviso,
                        "Contas que têm o mesmo código nas duas empresas, mas outro nome, e agora são uma só. Confira se devem ser: "
                            + outras.join("; "));
                if (!ExcluirOrigem())
                    AvisarQueOrigemFica("Excluir Empresa");
            },
            !ExcluirOrigem());
    }

private:
    bool ExcluirOrigem() const { return Param("pExcluirOrigem").AsBoolean(); }

    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("EMPRESA", true);
        tabelas.SaldosPelosGatilhos();
        // Runs under the lock, before tables are processed: the account mapping has to exist for
        // the handlers, and ManterRegime decides by conditions which option rows take part.
        tabelas.AntesExecutar = [this] {
            Travar();
            dados.Contas = std::make_unique<TnContasAgrupadas>(Tabelas().Grafo(), Origem(), Destino());
            ManterRegime();
        };
        // Prepares what the copying will look up: shifted transaction numbers, reserved accounts,
        // credits and controls of the assets.
        tabelas.AntesCopiar = [this] {
            SepararTransacoes(Tabelas(), Origem(), Destino());
            SepararReservas();
            dados.Contas->CompletarDoGrupo();
            // When the origin stays, its own financial records must go on naming its own accounts.
            if (ExcluirOrigem())
                SeguirContasNoFinanceiro(Origem(), dados.Contas->Novas());
            SeguirCreditosDosBens();
            SepararControlesDosBens();
        };

        for (const char *tabela : {"ESTAB", "PATRIMONIOOBJ", "PATRIMONIOOBJCTB", "SOCIO", "ESOCIALTRANSACAO", "LCTOFISSAIREDUCAOZ"})
            tabelas.AddValor(tabela);
        tabelas.AddValor("PLANOESPEC").OnNovoValor = [this](auto &conta) { return dados.Contas->NovaConta(conta); };
        tabelas.ProcurarEntity("PESSOACONTACTB")->OnKeyViolation = [this](auto &pessoa) { dados.Contas->CompletarPessoa(pessoa); };
        // The names are captured by value because the handler is called long after this loop has
        // ended.
        for (const auto &[tabela, nome] :
             {std::pair{"CENTROCUSTO", "DESCRCENTROCUSTO"}, {"LOCALFISICO", "DESCRLOCALFISICO"}, {"PARTICIPANTE", "NOME"}})
            tabelas.AddValor(tabela).OnNovoValor = [=, this](auto &linha) { return NovoPeloNome(tabela, nome, linha); };
        tabelas.AddValor("CFGIMPNFEOUTROS").Tambem = {"CFGIMPNFEDESPESAS"};
        // The row is ignored: contract numbers come from a running counter.
        tabelas.AddValor("FUNCCONTRATO") = {.OnNovoValor = [this](auto &) { return NovoContrato(); }, .Tambem = {"FUNCCONTRATOPRE"}};
        tabelas.AddValor("PERIODOCALCULO").OnNovoValor = [this](auto &periodo) { return NovoPeriodo(periodo); };
        tabelas.AddValor("PRODUTO").OnNovoValor = [this](auto &produto) { return NovoProduto(produto); };
        for (const QString tabela : {"DUPLICATAENT", "DUPLICATASAI"})
            tabelas.AddValor(tabela).OnNovoValor = [this, tabela](auto &duplicata) { return NovaDuplicata(tabela, duplicata); };

        tabelas.SomarNaColisao("PIS", {"BASEPIS", "VALORPIS", "VALORRECOL", "VALORCORRECAO"});
        // A collision is expected here, since NovoPeriodo returns the destination's own period on
        // purpose; the empty handler accepts it.
        tabelas.ProcurarEntity("PERIODOCALCULO")->OnKeyViolation = [](auto &) {};
        // NovoProduto leads products with equal references to one code, so this collision is
        // intended and is merely logged. The old product code is the last part of CHAVEANTIGA:
        // "12;345" gives 345.
        tabelas.ProcurarEntity("PRODUTO")->OnKeyViolation = [](const TnClientDataSet &produto) {
            LogDebug(QString("OnKeyViolationProduto - Referência duplicada: %1 Produto Origem: %2 Prduto Destino: %3")
                         .arg(produto["REFERENPRODUTO"].AsString(), produto["CHAVEANTIGA"].AsString().section(';', -1),
                              produto["CODIGOPRODUTO"].AsString()));
        };
        tabelas.ProcurarEntity("CFGPADRAOPRODUTO")->ChaveDeColisao = {"CODIGOEMPRESA", "CODIGONCM", "CODIGOEXNCM"};
        // The lines of two posting tables with one code would post everything twice.
        for (const char *tabela : {"TABELACTBFISLCTOCTB", "TABELACTBCTRLCTOCTB", "TABLCTOCTBPROGESPECDET", "PATTABELACTBLCTO"})
            NaoMisturarLinhas(tabelas, tabela);
        NaoMisturarRateios(tabelas);
        // With the company alone as the key, whatever row the destination has counts as a
        // collision, even if the rest of its key differs.
        for (const char *tabela : {"CFGEMPRESAFPAOPCAO", "ESOCIALCFG"})
            tabelas.ProcurarEntity(tabela)->ChaveDeColisao = {"CODIGOEMPRESA"};
    }

    /// An option holds from its day on, so that one of the origin would end the destination's. Where that one has a tax regime, having
    /// no option of a kind is one, too; only how the books are kept can be taken over. Options of single establishments go with these.
    void ManterRegime()
    {
        const TnGrafoTabelas &grafo = Tabelas().Grafo();
        // The key has to begin with the company and must not name an establishment.
        const auto daEmpresa = [&](const QString &tabela) {
            return tabela.startsWith("OPCAO") && grafo.Chave(tabela).startsWith("CODIGOEMPRESA")
                && !grafo.Chave(tabela).contains("CODIGOESTAB");
        };
        const auto doDestino = [this](const QString &tabela) { return PegarTemRegistro(tabela, DaEmpresa, {Destino()}); };
        const bool temRegime = std::ranges::any_of(
            QStringList{"OPCAOLUCROREAL", "OPCAOLUCROPRESUMIDO", "OPCAOSIMPLESFEDERAL", "OPCAOSSIMPLESFEDERAL", "OPCAOLALUR"}, doDestino);
        const QStringList dosLivros{"OPCAOSPEDCTB", "OPCAOFCONT", "OPCAOIFRS", "OPCAOIFRSMODELO"};
        int64_t opcoes = 0;
        for (const TnCopiarTabelas::TnEntity &entity : Tabelas().Entities()) {
            if (!daEmpresa(entity.Tabela))
                continue;
            // Stays if the destination has rows in this very table, or has a regime and the table
            // isn't about the books. A destination with rows in OPCAOSIMPLESFEDERAL thus refuses
            // the origin's OPCAOLUCROREAL, but takes its OPCAOSPEDCTB if it has none.
            const bool fica = doDestino(entity.Tabela) || (temRegime && !dosLivros.contains(entity.Tabela));
            QStringList tabelas{entity.Tabela};
            for (const TnRelacao &detalhe : grafo.ChavesEstrangeiras(entity.Tabela))
                tabelas << detalhe.Tabela;
            // "1 = 0" matches no row. Details get it as well, because their option would be absent
            // at the destination. An empty text lifts the condition where the rows may pass.
            for (const QString &tabela : tabelas)
                Tabelas().ProcurarEntity(tabela)->Condicao = fica && !ExcluirOrigem() ? "1 = 0" : "";
            // Either branch yields the number of the origin's options held back, so the message
            // appears only if something was really left behind.
            if (fica)
                opcoes += ExcluirOrigem() ? LimpaRegistro(entity.Tabela, DaEmpresa, {Origem()})
                                          : PegarQtdRegistro(entity.Tabela, DaEmpresa, {Origem()});
        }
        if (opcoes > 0)
            Msg(ntMsgAviso,
                "O destino ficou com o seu regime tributário e com as suas opções: as da empresa de origem não passaram a ele.");
    }

    /// An account that is kept for a person without being in the chart yet may be another one's at the destination, which will then
    /// give a new one.
    void SepararReservas()
    {
        for (const QString coluna : {"CONTACTBCLI", "CONTACTBFOR"}) {
            // The table name in front is needed: inside the subquery on PESSOACONTACTB D a bare
            // column would mean D's own, and the row would be compared with itself.
            const QString conta = "PESSOACONTACTB." + coluna,
                          noPlano = "exists (select 1 from PLANOESPEC P where P.CODIGOEMPRESA = %1 and P.CONTACTB = " + conta + ")";
            Tabelas().ProcurarEntity("PESSOACONTACTB")->Valores[coluna] =
                QString("case when %1 then %2 when %3 or exists (select 1 from PESSOACONTACTB D where D.CODIGOEMPRESA = %4 and %5 in "
                        "(D.CONTACTBCLI, D.CONTACTBFOR)) then null else %5 end")
                    .arg(noPlano.arg(Origem()), Tabelas().NovoCodigo("PLANOESPEC", {QString::number(Origem()), conta}),
                         noPlano.arg(Destino()))
                    .arg(Destino())
                    .arg(conta);
        }
    }

    /// Keeps its code unless the destination has another one under it.
    int64_t NovoPeloNome(const QString &tabela, const QString &coluna, const TnClientDataSet &linha)
    {
        const QString &chave = Tabelas().Grafo().Chave(tabela).last();
        const QString nome =
            PegarValorCampo(tabela, coluna, QString("%1 and %2 = :CODIGO").arg(DaEmpresa, chave), {Destino(), linha[chave].AsVariant()})
                .AsString()
                .trimmed();
        if (nome.isEmpty() || MesmoNome(nome, linha[coluna].AsString()))
            return linha[chave].AsInteger();
        // Zero marks a counter not started yet. It begins at the higher next code of the two
        // companies, so with 31 and 21 the first renumbered row gets 31 and the second 32, clear
        // of codes that other rows of the origin keep.
        int64_t &proximo = dados.Proximos[tabela];
        if (proximo == 0)
            for (const int64_t empresa : {Origem(), Destino()})
                proximo = std::max(proximo, PegarProximoCodigo(tabela, chave, DaEmpresa, {empresa}));
        return proximo++;
    }

    // Copied rows get the new establishment through Valores; when the origin goes, the rows are
    // updated in place. That must happen while the assets still belong to the origin, because the
    // condition finds them by its code.
    void SeguirCreditosDosBens()
    {
        const QString novoEstab = Tabelas().NovoCodigo("ESTAB", {QString::number(Origem()), "PATCREDITODACON.CODIGOESTAB"});
        Tabelas().ProcurarEntity("PATCREDITODACON")->Valores["CODIGOESTAB"] = novoEstab;
        if (ExcluirOrigem()) // by way of negative codes: one establishment may get the old code of another
            for (const QString &valor : {'-' + novoEstab, QString("-CODIGOESTAB")})
                ExecutarSQLDireto(QString("update PATCREDITODACON set CODIGOESTAB = %1 where %2").arg(valor, DosBensDaEmpresa(Origem())));
    }

    /// Cancelling a movement deletes its control with all that names it, so that copied movements need controls of their own.
    void SepararControlesDosBens()
    {
        std::map<QString, QString> colunas = {{"PATBEMDOCUMENTOFISCAL", "CODIGOCONTROLEOPERACAO"}};
        QString usados = "select CODIGOCONTROLEOPERACAO C from PATBEMDOCUMENTOFISCAL where " + DosBensDaEmpresa(Origem());
        for (const QString lugar : {"CONTACONTABIL", "CENTROCUSTO", "LOCALFISICO"})
            for (const QString movimento : {"BAIXA", "TRANSF"}) {
                colunas["PAT" + movimento + "BEM" + lugar] = "CODIGOCONTROLE" + movimento;
                // A plain union drops duplicates, so a control shared by several movements is
                // copied once and its copies stay together.
                usados += QString(" union select CODIGOCONTROLE%1 from PAT%1BEM%2 join PATBEM%2 using (CODIGOBEM%2) where %3")
                              .arg(movimento, lugar, DosBensDaEmpresa(Origem()));
            }
        // Removes the shift of an earlier run first, as the return below would otherwise leave it
        // in force.
        for (const auto &[tabela, coluna] : colunas)
            Tabelas().ProcurarEntity(tabela)->Valores.erase(coluna);
        const Variant faixa = ExcluirOrigem() ? Variant() : PegarValorCampo('(' + usados + ") U", "min(C), max(C)", "C > 0");
        if (faixa.IsNull() || faixa[0].IsNull())
            return;
        // The whole range is reserved, gaps included. For controls 40 to 55 that is 16 numbers; if
        // they start at 201, the shift is 161, and 55 becomes 216.
        const int64_t menor = faixa[0].AsInteger(),
                      salto = ReservarCodigos("PATCONTROLEOPERACAO", "CODIGOCONTROLEOPERACAO", {}, {}, faixa[1].AsInteger() - menor + 1)
            - menor;
        // The left join gives a control to numbers that have no row in PATCONTROLEOPERACAO too,
        // with a null date, so that no copied movement names a missing one.
        ExecutarSQLDireto(QString("insert into PATCONTROLEOPERACAO (CODIGOCONTROLEOPERACAO, DATAOPERACAO) select C + %1, DATAOPERACAO "
                                  "from (%2) U left join PATCONTROLEOPERACAO on CODIGOCONTROLEOPERACAO = C where C > 0")
                              .arg(salto)
                              .arg(usados));
        for (const auto &[tabela, coluna] : colunas)
            Tabelas().ProcurarEntity(tabela)->Valores[coluna] = QString("case when %1 > 0 then %1 + %2 else %1 end").arg(coluna).arg(salto);
    }

    int64_t NovoContrato()
    {
        // The first contract asks for the destination's next number and later ones count on from
        // it: 120, 121, 122.
        return dados.Contrato = dados.Contrato ? dados.Contrato + 1 : eSocialUtil().PegarProximoCodigoFuncContr(Destino());
    }

    /// The destination's period of the same kind and month, unless another one went there already.
    int64_t NovoPeriodo(const TnClientDataSet &periodo)
    {
        constexpr int64_t Maximo = 9999;
        const Variant igual =
            PegarValorCampo("PERIODOCALCULO", "max(CODIGOPERCALCULO)", DaEmpresa + " and CODIGOTIPOCALC = :TIPO and COMPET = :COMPET",
                            {Destino(), periodo["CODIGOTIPOCALC"].AsVariant(), periodo["COMPET"].AsVariant()});
        std::set<int64_t> &usados = dados.Codigos["PERIODOCALCULO"];
        int64_t codigo = igual.IsNull() || usados.contains(igual.AsInteger())
            ? PegarProximoCodigo("PERIODOCALCULO", "CODIGOPERCALCULO", DaEmpresa, {Destino()}, Maximo)
            : igual.AsInteger();
        // A code given out in this run may not be in the table yet, so the set has the last word.
        // The search goes on from the following number and wraps around: after 57 it starts at 58,
        // after 9999 at 1.
        while (!usados.insert(codigo).second)
            codigo = PegarCodigoVago("PERIODOCALCULO", "CODIGOPERCALCULO", DaEmpresa, {Destino()}, Maximo, codigo % Maximo + 1);
        return codigo;
    }

    /// Products are the same when their references are; others keep their codes where these are free.
    int64_t NovoProduto(const TnClientDataSet &produto)
    {
        // The destination's products are read once, at the first call; a Produto of 0 means that
        // this hasn't happened.
        if (!dados.Produto) {
            for (const auto lidos = ExecutarSQL("select CODIGOPRODUTO, REFERENPRODUTO from PRODUTO where " + DaEmpresa, {Destino()});
                 !lidos->Eof(); lidos->Next()) {
                dados.Codigos["PRODUTO"].insert(lidos->Fields(0).AsInteger());
                dados.Referencias[SemBrancosNoFim(lidos->Fields(1).AsString())] = lidos->Fields(0).AsInteger();
            }
            // Products without a reference must not be taken for one another.
            dados.Referencias.erase("");
            for (const int64_t empresa : {Origem(), Destino()})
                dados.Produto =
                    std::max(dados.Produto, PegarProximoCodigo("PRODUTO", "CODIGOPRODUTO", "CODIGOEMPRESA = :CODIGOEMPRESA", {empresa}));
        }
        if (const auto igual = dados.Referencias.find(SemBrancosNoFim(produto["REFERENPRODUTO"].AsString()));
            igual != dados.Referencias.end())
            return igual->second;
        const int64_t codigo = produto["CODIGOPRODUTO"].AsInteger();
        // Codes handed out need not be recorded: kept ones already differ within the origin, and
        // new ones count up from the higher next code of the two companies.
        return dados.Codigos["PRODUTO"].contains(codigo) ? dados.Produto++ : codigo;
    }
    /// As the database compares texts.
    static QString SemBrancosNoFim(QString texto)
    {
        while (texto.endsWith(' '))
            texto.chop(1);
        return texto;
    }

    /// Its own key, else the one after it, else one above all others of its supplier or establishment.
    int64_t NovaDuplicata(const QString &tabela, const TnClientDataSet &duplicata)
    {
        const QStringList &chave = Tabelas().Grafo().Chave(tabela);
        const Variant dono = duplicata[chave[1]].AsVariant();
        // One set for each table and owner, filled from the destination when the owner first turns
        // up.
        const auto [grupo, novo] = dados.Codigos.try_emplace(tabela + dono.AsString());
        std::set<int64_t> &usadas = grupo->second;
        if (novo)
            for (const auto lidas = ExecutarSQL(
                     QString("select %1 from %2 where %3 and %4 = :DONO").arg(chave[2], tabela, DaEmpresa, chave[1]), {Destino(), dono});
                 !lidas->Eof(); lidas->Next())
                usadas.insert(lidas->Fields(0).AsInteger());
        const int64_t propria = duplicata[chave[2]].AsInteger();
        for (const int64_t tentativa : {propria, propria + 1})
            if (usadas.insert(tentativa).second)
                return tentativa;
        // The set can't be empty here, because two insertions have just failed.
        return *usadas.insert(*usadas.rbegin() + 1).first;
    }

    /// What a run has given out.
    struct TnDados {
        int64_t Contrato = 0, Produto = 0;
        std::map<QString, std::set<int64_t>> Codigos;
        std::map<QString, int64_t> Referencias, Proximos;
        std::unique_ptr<TnContasAgrupadas> Contas;
    } dados;
};
N_CLASSE(TnZovDPAgruparEmpresa);

}
