// An establishment gets another code, is deleted, or is merged into another one of its company.
#include "nNumerosLctoCtb.h"
#include "nZovDPComEmpresa.h"

namespace nZovDPEstabs_U {

using namespace nZovManutencao;

const QString DoEstab = "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB";

// Common ground of the three operations on an establishment. The company stays the same
// throughout, so the filter changes the establishment's code alone.
class TnDPEstab : public TnDPComEmpresa {
protected:
    int64_t Empresa() const { return Param("CodigoEmpresa").AsInteger(); }
    int64_t Origem() const { return Param("CodigoEstab").AsInteger(); }
    // Without a destination on the form, the origin stands for both.
    int64_t Destino() const { return ParamExists("CodigoEstabDest") ? Param("CodigoEstabDest").AsInteger() : Origem(); }
    void Filtrar(TnCopiarTabelas &tabelas) const override
    {
        tabelas.SetarValorFiltro("CodigoEmpresa", Empresa(), Empresa());
        tabelas.SetarValorFiltro("CodigoEstab", Origem(), Destino());
    }

    // To be called once the work is done; with manterOrigem the program's choice may stay on the
    // origin, which still exists.
    void Concluir(bool manterOrigem = false)
    {
        AtualizarDM("TnZovDCEstab");
        if (!manterOrigem)
            Esquecer(Empresa(), Origem());
        MsgTree(ntMsgConfirmacao, "Processo concluído");
    }

    /// Branches take from it what holds for the whole company.
    void ExigirQueMatrizFique() const
    {
        constexpr int Matriz = 1;
        if (Origem() == Matriz && PegarTemRegistro("ESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB <> :ESTAB", {Empresa(), Matriz}))
            throw EnParam(
                "CodigoEstab",
                "A matriz não pode ser excluída enquanto a empresa tem filiais. Se outra é a matriz agora, troque antes os códigos.");
    }

    // Both numbers are part of the text, so callers may add conditions with parameters of their
    // own.
    QString DosCreditos() const { return QString("CODIGOESTAB = %1 and %2").arg(Origem()).arg(DosBensDaEmpresa(Empresa())); }
    // Where origin and destination have a credit for the same asset and period, the destination's
    // stays and the origin's is deleted. This comes before the update, which would otherwise leave
    // two credits for one asset and period. The number deleted is kept for the message after a
    // merge.
    void MoverCreditosDosBens()
    {
        creditosRepetidos =
            LimpaRegistro("PATCREDITODACON",
                          DosCreditos()
                              + " and exists (select 1 from PATCREDITODACON D where D.CODIGOBEM = PATCREDITODACON.CODIGOBEM "
                                "and D.PERIODO = PATCREDITODACON.PERIODO and D.CODIGOESTAB = :ESTAB)",
                          {Destino()});
        UpDateValorCampo("PATCREDITODACON", "CODIGOESTAB", Destino(), DosCreditos());
    }
    int64_t creditosRepetidos = 0;
};

// Gives an establishment a code that its company doesn't use yet; an existing destination is
// refused before the question is asked.
class TnZovDPTrocarEstab : public TnDPEstab {
public:
    void Executar() override
    {
        if (Origem() == Destino())
            throw EnParam("CodigoEstabDest", "A filial origem e destino devem ser diferentes!");
        if (PegarTemRegistro("ESTAB", DoEstab, {Empresa(), Destino()}))
            throw EnParam("CodigoEstabDest", "Filial destino já existente. Favor escolher outro código!");
        if (!Confirma("Confirma Troca de Código?"))
            return;
        TrocarCodigo({Empresa(), Origem()}, {Empresa(), Destino()});
        Concluir();
    }

private:
    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("ESTAB");
        tabelas.SaldosPelosGatilhos();
        SeguirAvisos(tabelas, {"CODIGOEMPRESA", "CODIGOESTAB"});
        // Credits name no company, so no relation brings them along and they are moved by hand,
        // under the lock like the reminders.
        tabelas.AntesExecutar = [this] {
            TravarEmpresaCtb(Empresa());
            LimparAvisosDoDestino();
            MoverCreditosDosBens();
        };
    }
};
N_CLASSE(TnZovDPTrocarEstab);

// Deletes an establishment with its payrolls and the assets bought for it, then retires its code.
class TnZovDPExcluirEstab : public TnDPEstab {
public:
    void Executar() override
    {
        ExigirQueMatrizFique();
        if (!ConfirmaExclusaoDe(*this, "todos os dados desta filial DE TODOS OS MÓDULOS", NomeDe({Empresa(), Origem()})))
            return;
        ExecutarTabelas(true);
        AposentarCodigo({Empresa(), Origem()});
        Concluir();
        Campo("CodigoEstab").Clear();
    }

private:
    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("ESTAB");
        // Payrolls and assets are found through FUNCLOCAL and LCTOFISENT, so they have to go while
        // the establishment's rows in those tables still exist.
        tabelas.AntesExecutar = [this] {
            TravarEmpresaCtb(Empresa());
            ExcluirCalculos();
            ExcluirBens();
        };
    }
    // Binds the company and the establishment, so the condition passed has to name both :EMPRESA
    // and :ESTAB, in that order.
    void Excluir(const QString &tabela, const QString &condicao) const { LimpaRegistro(tabela, condicao, {Empresa(), Origem()}); }

    /// The payrolls of those who worked there at the time, with their results.
    void ExcluirCalculos()
    {
        // DATALOCAL ties a payroll to the place held at that time, so someone who has moved since
        // keeps the payrolls of other establishments.
        const QString noLocal = "join FUNCLOCAL L on L.CODIGOEMPRESA = C.CODIGOEMPRESA and L.CODIGOFUNCCONTR = C.CODIGOFUNCCONTR "
                                "and L.DATATRANSF = C.DATALOCAL and L.CODIGOESTAB = :ESTAB";
        QStringList tabelas;
        for (const TnRelacao &relacao : Tabelas().Grafo().Referencias("FUNCPERCALCULO"))
            tabelas << relacao.Tabela;
        // FUNCPERCALCULO comes last because the rows of the tables that refer to it are found
        // through it.
        for (const QString &tabela : tabelas << "FUNCPERCALCULO")
            Excluir(
                tabela,
                QString("CODIGOEMPRESA = :EMPRESA and exists (select 1 from FUNCPERCALCULO C %1 where C.CODIGOEMPRESA = %2.CODIGOEMPRESA "
                        "and C.CODIGOPERCALCULO = %2.CODIGOPERCALCULO and C.CODIGOFUNCCONTR = %2.CODIGOFUNCCONTR)")
                    .arg(noLocal, tabela));
    }

    /// An asset that was bought with one of its documents goes too, unless it stands in another establishment: then it only
    /// loses the link to the document.
    void ExcluirBens() const
    {
        // Selects assets whose purchase document belongs to the establishment. The loop then adds
        // one exclusion for each kind of place, so a single row in another establishment is enough
        // to keep the asset.
        QString comprados = "select B.CODIGOBEM from PATBEM B join LCTOFISENT D on D.CODIGOEMPRESA = B.CODIGOEMPRESA "
                            "and D.CHAVELCTOFISENT = B.CHAVELCTOFISENT where D.CODIGOEMPRESA = :EMPRESA and D.CODIGOESTAB = :ESTAB";
        for (const char *lugar : {"PATBEMCONTACONTABIL", "PATBEMCENTROCUSTO", "PATBEMLOCALFISICO"})
            comprados +=
                QString(" and not exists (select 1 from %1 L where L.CODIGOBEM = B.CODIGOBEM and L.CODIGOESTAB <> :ESTAB)").arg(lugar);
        Excluir("LCTOBEM",
                "CODIGOEMPRESA = :EMPRESA and CODIGOPATRIMONIOOBJCTB in (select CODIGOPATRIMONIOOBJCTB from PATRIMONIOOBJCTB where "
                    + DoEstab + ')');
        // LCTOBEM goes first, as the subquery reads PATBEM and would find nothing once the assets
        // are deleted.
        for (const char *tabela : {"LCTOBEM", "PATBEM"})
            Excluir(tabela, "CODIGOEMPRESA = :EMPRESA and CODIGOBEM in (" + comprados + ')');
        // Reaches the establishment's credits for assets that are still in PATBEM, such as those
        // that stand elsewhere.
        LimpaRegistro("PATCREDITODACON", DosCreditos());
    }
};
N_CLASSE(TnZovDPExcluirEstab);

// Merges an establishment into another of the same company. With pExcluirOrigem the rows move and
// the origin goes; without it they are copied, which is why several steps below have two branches.
class TnZovDPAgruparEstab : public TnDPEstab {
public:
    void Executar() override
    {
        if (Origem() == Destino())
            throw EnParam("CodigoEstabDest", "A Filial origem e destino devem ser diferentes!");
        // A copy leaves the main establishment in place, so the check matters only for a removal.
        if (ExcluirOrigem())
            ExigirQueMatrizFique();
        if (!ConfirmaAgrupar({Empresa(), Origem()}, {Empresa(), Destino()}))
            return;
        // The field outlives a run, and a merge that keeps the origin never sets it, so an old
        // count would be reported again.
        creditosRepetidos = 0;
        Agrupar({Empresa(), Origem()}, {Empresa(), Destino()}, !ExcluirOrigem());
        if (creditosRepetidos > 0)
            ContarDescartadas(*this, {{"PATCREDITODACON", creditosRepetidos}});
        if (!ExcluirOrigem())
            AvisarQueOrigemFica("Excluir Filial");
        Concluir(!ExcluirOrigem());
    }

private:
    bool ExcluirOrigem() const { return Param("pExcluirOrigem").AsBoolean(); }

    void Planejar(TnCopiarTabelas &tabelas) override
    {
        tabelas.AddEntityByTable("ESTAB", true);
        tabelas.SaldosPelosGatilhos();
        tabelas.AddValor("IMPRESSORAFISCAL");
        tabelas.AddValor("LCTOFISSAIREDUCAOZ");
        // Rows that meet in the inventory are handed to SomarInventario, while the tables below
        // name the columns whose values are added up.
        tabelas.ProcurarEntity("LCTOINV")->OnKeyViolation = SomarInventario;
        tabelas.SomarNaColisao("OUTRAOPERACAOFIS", {"VALOROUTRAOPERACAOFIS", "VALOROUTRAOPERACAOFIS2", "VALOROUTRAOPERACAOFIS3"});
        tabelas.SomarNaColisao("OUTRAOPERACAOICMSES", {"VALOROUTRAOPERACAOFIS"});
        tabelas.SomarNaColisao("PRODUTOESTOQUE", {"QTDEESTOQUEINICIAL"});
        // What holds from its day on would end what the destination has.
        for (const TnCopiarTabelas::TnEntity &entity : tabelas.Entities())
            if (EhOpcao(tabelas, entity.Tabela) || entity.Tabela == "ESTABHISTORICO")
                tabelas.ProcurarEntity(entity.Tabela)->ChaveDeColisao = {"CODIGOEMPRESA", "CODIGOESTAB"};
        // SeguirOpcoes and JuntarApuracoes set conditions on the planned entities, so they have to
        // come before the rows are taken.
        tabelas.AntesExecutar = [this] {
            TravarEmpresaCtb(Empresa());
            SeguirOpcoes();
            JuntarApuracoes();
        };
        tabelas.AntesCopiar = [this] {
            SeguirImpressoras();
            if (ExcluirOrigem())
                MoverCreditosDosBens();
            else
                SepararTransacoes(Tabelas(), Empresa(), Empresa());
        };
    }

    // The counterpart of the options of a whole company: here the key has to contain the
    // establishment.
    static bool EhOpcao(const TnCopiarTabelas &tabelas, const QString &tabela)
    {
        return tabela.startsWith("OPCAO") && tabelas.Grafo().Chave(tabela).contains("CODIGOESTAB");
    }
    /// The details of options that give way have nowhere to go.
    void SeguirOpcoes()
    {
        for (const TnCopiarTabelas::TnEntity &entity : Tabelas().Entities())
            if (EhOpcao(Tabelas(), entity.Tabela))
                for (const TnRelacao &detalhe : Tabelas().Grafo().ChavesEstrangeiras(entity.Tabela))
                    Tabelas().ProcurarEntity(detalhe.Tabela)->Condicao =
                        PegarTemRegistro(entity.Tabela, DoEstab, {Empresa(), Destino()}) ? "1 = 0" : "";
    }

    /// A period that both have assessed stands there once.
    void JuntarApuracoes()
    {
        const QString repetida =
            QString("exists (select 1 from PERIODOAPURADOFIS D where D.CODIGOEMPRESA = PERIODOAPURADOFIS.CODIGOEMPRESA and "
                    "D.CODIGOESTAB = %1 and D.TIPOIMPOSTO = PERIODOAPURADOFIS.TIPOIMPOSTO and D.DATAINICIAL = "
                    "PERIODOAPURADOFIS.DATAINICIAL and D.DATAFINAL = PERIODOAPURADOFIS.DATAFINAL and D.TIPOAPURACAO is not "
                    "distinct from PERIODOAPURADOFIS.TIPOAPURACAO)")
                .arg(Destino());
        Tabelas().ProcurarEntity("PERIODOAPURADOFIS")->Condicao = ExcluirOrigem() ? QString() : "not " + repetida;
        if (ExcluirOrigem())
            LimpaRegistro("PERIODOAPURADOFIS", DoEstab + " and " + repetida, {Empresa(), Origem()});
    }

    /// A Z reading names its printer without the establishment.
    void SeguirImpressoras()
    {
        const QString nova = Tabelas().NovoCodigo(
            "IMPRESSORAFISCAL", {QString::number(Empresa()), QString::number(Origem()), "LCTOFISSAIREDUCAOZ.CODIGOIMPRESSORAFISCAL"});
        Tabelas().ProcurarEntity("LCTOFISSAIREDUCAOZ")->Valores["CODIGOIMPRESSORAFISCAL"] = nova;
        if (ExcluirOrigem())
            ExecutarSQLDireto(QString("update LCTOFISSAIREDUCAOZ set CODIGOIMPRESSORAFISCAL = %1 where CODIGOEMPRESA = :EMPRESA "
                                      "and CHAVELCTOFISSAI in (select CHAVELCTOFISSAI from LCTOFISSAI where %2)")
                                  .arg(nova, DoEstab),
                              {Empresa(), Origem()});
    }
};
N_CLASSE(TnZovDPAgruparEstab);

}
