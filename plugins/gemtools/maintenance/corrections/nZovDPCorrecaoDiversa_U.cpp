// Twenty repairs of faults that old data are known to have. Each commits its own work, and then says what it did.
#include "nAcessoEmpresas.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nZovDPCorrecaoCPFComoCNPJ_U.h"
#include "nZovManutencao.h"

namespace nZovDPCorrecaoDiversa_U {

constexpr int ICMS = 1, ISS = 2;

/// Statements are written with "#" for the side.
struct TnLado {
    // Sigla takes the place of "#", Nome and Verbo go into messages, and Dono is the column that,
    // with the company and the bill's own key, picks out a bill on that side.
    const char *Sigla, *Nome, *Verbo, *Dono;
    // Works on a copy and replaces every "#": Entradas turns LCTOFIS#CFOP into LCTOFISENTCFOP.
    // Text that arg() inserts afterwards isn't touched, so a fragment with "#" must have gone
    // through here before.
    QString operator()(QString sql) const { return sql.replace('#', Sigla); }
};
constexpr TnLado Entradas{"ENT", "Entradas", "pagar", "CODIGOPESSOA"}, Saidas{"SAI", "Saídas", "receber", "CODIGOESTAB"};

bool ValidaContribICMS(const QString &inscricao, const QString &estado)
{
    return nZovManutencao::TemInscricao(inscricao) && ValidarInscrEstSINTEGRA(inscricao, estado);
}

/// In one transaction; answers the count of rows of each.
std::vector<int64_t> ExecutarJuntos(const QStringList &comandos)
{
    // The counts come back in the order of the commands, and callers pick them by index. If a
    // command throws, Commit isn't reached and no counts are returned.
    TnTransacao transacao;
    std::vector<int64_t> linhas;
    for (const QString &comando : comandos)
        linhas.push_back(ExecutarSQLDireto(comando));
    transacao.Commit();
    return linhas;
}

/// Writes a column of the table's row that has the key of the dataset's current one.
int64_t Gravar(const QString &tabela, const TnClientDataSet &linha, const QString &coluna, const Variant &valor)
{
    // The condition is built from the table's primary key, so the dataset must have selected each
    // key column under its own name, or the row can't be addressed.
    TFieldsWhere onde;
    for (const QString &parte : nDMConexao.PegarChavePrimaria(tabela))
        onde.Add(parte, linha[parte].AsVariant());
    return UpDateValorCampo(tabela, coluna, valor, onde.Condicao, onde.Valores);
}

/// Changes a part of the key of the CFOP lines (alias L) that satisfy a condition; their details follow. Answers how many.
int64_t AlterarLinhas(const TnLado &lado, const QString &atribuicao, const QString &condicao)
{
    // The details go first, as they are found through the lines' old key: once the lines had the
    // new value, the join on TIPOIMPOSTO and ALIQIMPOSTO would no longer match. The condition must
    // name the line as L and have its "#" already replaced. Index 1 is the count of lines, without
    // the details.
    return ExecutarJuntos(
        {lado("update LCTOFIS#CFOPDET D set %1 where exists (select 1 from LCTOFIS#CFOP L where L.CODIGOEMPRESA = D.CODIGOEMPRESA "
              "and L.CHAVELCTOFIS# = D.CHAVELCTOFIS# and L.CODIGOCFOP = D.CODIGOCFOP and L.TIPOIMPOSTO = D.TIPOIMPOSTO "
              "and L.ALIQIMPOSTO = D.ALIQIMPOSTO and %2)")
             .arg(atribuicao, condicao),
         lado("update LCTOFIS#CFOP L set %1 where %2").arg(atribuicao, condicao)})[1];
}

QString ComVariavel(QString regra, bool icms)
{
    // Neither new name contains vlrContabil, so a formula that was corrected is not found by the
    // next search for it.
    return regra.replace("vlrContabil", icms ? "vlrContICMS" : "vlrContISS", Qt::CaseInsensitive);
}

/// A complement has one piece, ending in "|", for each place that its history has for one. Text without "|" behind them is free:
/// the books show it after the history.
QString AjustarComplemento(const QString &complemento, qsizetype lugares)
{
    // With "A|B|x" the free text is "x". For 2 places the result is unchanged; for 1 it is "A|x",
    // as the surplus piece goes; for 0 it is "x"; for 3 the free text is closed into a piece,
    // giving "A|B|x|". Pieces still lacking aren't filled in, and "A|B|" stays as it is for 3.
    QStringList pedacos = complemento.split('|');
    const QString livre = pedacos.takeLast();
    if (pedacos.size() < lugares)
        return (complemento + (livre.isEmpty() ? "" : "|")).left(300);
    return pedacos.first(lugares).join('|') + (lugares > 0 ? "|" : "") + livre;
}

// Executar runs the chosen repairs one after the other. They share no data but the database: each
// finds its own rows, by ParaCada or within a direct statement, writes them and tells its result.
// Texts given to Contar must still hold "%1", which it fills with the count.
class TnZovDPCorrecaoDiversa : public TnDMPowerParam {
public:
    void DataModuleCreate() override { MsgTreeExibir = true; }

    void Executar() override
    {
        // Several repairs update whole tables with no company in their condition, so the user
        // needs access to all companies even if the chosen repair touches only one.
        TnAcessoEmpresas().ExigirTodas();
        if (!nZovManutencao::Confirma(
                "Algumas destas opções podem demorar alguns minutos, degradando a performance do Servidor. Deseja continuar agora?"))
            return;
        // The position is the option number in pOpcao, counted from 1: AcertoSaidasISScomoICMS is
        // 6 and AcertoCPFCadastradoComoCNPJ is 20. A new repair goes at the end, since an
        // insertion would shift the numbers behind it.
        const std::function<void()> correcoes[] = {
            [this] { AcertoContribuinteSaida(); },
            [this] { AcertoAliquotaICMSIsentaOutra(); },
            [this] { AcertoVariavelVlrContabilCFOPImposto(); },
            [this] { AcertoVariavelVlrContabilCFOPRegra(); },
            [this] { AcertoEstadoOrigemTransporte(); },
            [this] { AcertoSaidasISScomoICMS(); },
            [this] { AcertoVariavelVlrContabilTabCtbFis(); },
            [this] { AcertoTipoTransferenciaHistLocais(); },
            [this] { AcertoProvisoes(); },
            [this] { AcertoHistoricoCargoEscalaLocalSalario(); },
            [this] { AcertoValorContabilIPILctoFisCFOP(); },
            [this] { AcertoSaidasICMScomoISS(); },
            [this] { AcertoExcluirNatruzaPeloCodigoEstab(); },
            [this] { AcertoComplementoHistCtb(); },
            [this] { AcertoLctoContaSinteticaSaldoCtb(); },
            [this] { AcertoNumeroDuplicataEnt(); },
            [this] { AcertoNumeroDuplicataSai(); },
            [this] { AcertoFormatacaoNumeroDuplicata(Entradas); },
            [this] { AcertoFormatacaoNumeroDuplicata(Saidas); },
            [this] { AcertoCPFCadastradoComoCNPJ(); },
        };
        const TnTempo inicio = TempoInicio();
        Progresso().MostrarMultiplo();
        const QStringList escolhidas = SepararNomes(Param("pOpcao").AsString());
        // The number goes up for each repair, chosen or not. They run in the order of the array,
        // whatever the order in the list, so bills' numbers are copied to their instalments (16,
        // 17) before they are padded (18, 19). An exception that leaves one repair keeps the later
        // ones from running.
        for (int numero = 0; const auto &correcao : correcoes)
            if (escolhidas.contains(QString::number(++numero)))
                correcao();
        MsgTree(ntMsgInformacao, "Tempo decorrido: " + TempoFinal(inicio));
    }

private:
    void Mostrar(const QString &texto) { Progresso().ConfigurarProgressoTotal(0, 0, texto); }
    void Contar(TnTipoMensagem tipo, const QString &texto, int64_t quantos) { MsgTree(tipo, texto.arg(quantos)); }
    // Runs the select and calls the action with the dataset on each row in turn; it isn't called
    // when there are none. The dataset is const for the action, which writes through statements of
    // its own.
    void ParaCada(const QString &progresso, const QString &sql, const std::function<void(const TnClientDataSet &)> &acao)
    {
        Mostrar(progresso);
        const auto linhas = ExecutarSQL(sql);
        for (Progresso().ConfigurarProgressoTotal(*linhas, progresso); !linhas->Eof(); linhas->Next()) {
            acao(*linhas);
            Progresso().IncProgressoTotal();
        }
    }

    // ---- fiscal documents

    void AcertoContribuinteSaida()
    {
        if (!Selecao().Exigir("CodigoEmpresa"))
            throw Exception("Nenhuma empresa foi selecionada!");
        int64_t lidos = 0, alterados = 0;
        TnTransacao transacao;
        ParaCada("Selecionando Documentos Fiscais...",
                 QString("select S.CODIGOEMPRESA, S.CHAVELCTOFISSAI, S.CONTRIBUINTE, P.SIGLAESTADO, P.INSCRESTAD from LCTOFISSAI S "
                         "join PESSOA P on P.CODIGOPESSOA = S.CODIGOPESSOA where S.CODIGOEMPRESA = %1")
                     .arg(Selecao().Param("gCodigoEmpresa").AsInteger()),
                 [&](const TnClientDataSet &saida) {
                     ++lidos;
                     const QString certo = ValidaContribICMS(saida["INSCRESTAD"].AsString(), saida["SIGLAESTADO"].AsString()) ? "1" : "0";
                     if (saida["CONTRIBUINTE"].AsString() != certo)
                         alterados += Gravar("LCTOFISSAI", saida, "CONTRIBUINTE", certo);
                 });
        transacao.Commit();
        Contar(ntMsgInformacao, "Documentos Fiscais processados: %1", lidos);
        Contar(ntMsgInformacao, "Documentos Fiscais atualizados: %1", alterados);
    }

    /// The rate is part of a line's key: of two lines that would meet at 0, the lower one gets there.
    void AcertoAliquotaICMSIsentaOutra()
    {
        Mostrar("Atualizando o campo Alíquota ICMS para Isentas/Outras..");
        // Takes ICMS lines with a rate but neither base nor tax. With such lines at 12 and 18, the
        // one at 12 moves to 0 and the one at 18 stays, because a lower one exists; if the
        // document already has a line at 0 for that CFOP, both stay. Either way no two lines end
        // with the same key.
        const auto zerar = [](const TnLado &lado) {
            return AlterarLinhas(
                lado, "ALIQIMPOSTO = 0",
                lado("L.TIPOIMPOSTO = %1 and L.BASECALCULOIMPOSTO + L.VALORIMPOSTO = 0 and L.ALIQIMPOSTO <> 0 and not exists (select 1 "
                     "from LCTOFIS#CFOP O where O.CODIGOEMPRESA = L.CODIGOEMPRESA and O.CHAVELCTOFIS# = L.CHAVELCTOFIS# "
                     "and O.CODIGOCFOP = L.CODIGOCFOP and O.TIPOIMPOSTO = L.TIPOIMPOSTO and (O.ALIQIMPOSTO = 0 "
                     "or O.ALIQIMPOSTO < L.ALIQIMPOSTO and O.BASECALCULOIMPOSTO + O.VALORIMPOSTO = 0))")
                    .arg(ICMS));
        };
        TnTransacao transacao;
        const int64_t entradas = zerar(Entradas), saidas = zerar(Saidas);
        transacao.Commit();
        Contar(ntMsgInformacao, "Registros alterados nas Entradas: %1", entradas);
        Contar(ntMsgInformacao, "Registros alterados nas Saídas: %1", saidas);
    }

    void AcertoEstadoOrigemTransporte()
    {
        // A CFOP above 9999 carries more digits behind its four, and the whole division by 1000
        // takes off three: 5353001 becomes 5353. "avulsos" lists whole codes and "dezenas" the
        // first three digits, so 5353 / 10 = 535 matches a transport of exits. A document with no
        // lines at all has no such CFOP and is cleared too.
        const auto limpar = [this](const TnLado &lado, const char *alem, const char *avulsos, const char *dezenas) {
            const QString onde = QString(lado.Nome).toLower() + " o estado de origem somente para transportes.",
                          cfop = "case when C.CODIGOCFOP > 9999 then C.CODIGOCFOP / 1000 else C.CODIGOCFOP end";
            Mostrar("Corrigindo nas " + onde + "..");
            ExecutarSQLDireto(
                lado("update LCTOFIS# D set SIGLAESTADOORIGEM = null%1 where SIGLAESTADOORIGEM is not null and not exists (select 1 "
                     "from LCTOFIS#CFOP C where C.CODIGOEMPRESA = D.CODIGOEMPRESA and C.CHAVELCTOFIS# = D.CHAVELCTOFIS# "
                     "and (%2 in (%3) or %2 / 10 in (%4)))")
                    .arg(alem, cfop, avulsos, dezenas));
            MsgTree(ntMsgSQL, "Corrigido nas " + onde);
        };
        limpar(Saidas, ", CODIGOMUNICORIGEM = null", "5932, 6932", "535, 635, 735");
        limpar(Entradas, "", "1931, 2931, 1932, 2932", "135, 235, 335");
    }

    void AcertoSaidasISScomoICMS() { TrocarImposto(ICMS, ISS); }
    void AcertoSaidasICMScomoISS() { TrocarImposto(ISS, ICMS); }
    // Moves exit lines from one tax to the other where their CFOP, in the line's own
    // establishment, assesses only the target tax. From ICMS to ISS that is APURAISS '1' and
    // APURAICMS '0'; a CFOP that assesses both, or neither, is left alone.
    void TrocarImposto(int de, int para)
    {
        Mostrar("Corrigindo nas saídas o tipo do imposto...");
        const QString
            errada =
                QString("L.TIPOIMPOSTO = %1 and exists (select 1 from CFOP N where N.CODIGOEMPRESA = L.CODIGOEMPRESA "
                        "and N.CODIGOESTAB = L.CODIGOESTAB and N.CODIGOCFOP = L.CODIGOCFOP and N.APURAISS = '%2' and N.APURAICMS = '%3')")
                    .arg(de)
                    .arg(int(para == ISS))
                    .arg(int(para == ICMS)),
            repetida = QString(" exists (select 1 from LCTOFISSAICFOP O where O.CODIGOEMPRESA = L.CODIGOEMPRESA "
                               "and O.CHAVELCTOFISSAI = L.CHAVELCTOFISSAI and O.CODIGOCFOP = L.CODIGOCFOP and O.TIPOIMPOSTO = %1 "
                               "and O.ALIQIMPOSTO = L.ALIQIMPOSTO)")
                           .arg(para);
        // The tax is part of the line's key, so a line stays where the document already has the
        // same CFOP and rate under the target tax. Those lines are counted afterwards and told as
        // a warning.
        AlterarLinhas(Saidas, QString("TIPOIMPOSTO = %1").arg(para), errada + " and not" + repetida);
        MsgTree(ntMsgSQL, "Corrigido nas saídas o tipo do imposto.");
        if (const int64_t mantidas = PegarQtdRegistro("LCTOFISSAICFOP L", errada + " and" + repetida); mantidas > 0)
            Contar(ntMsgAviso, "Naturezas não corrigidas, pois o documento já as tem com o outro imposto: %1", mantidas);
    }

    /// Only where exactly the IPI is missing: others would get it again at every run. "Outras" may have it already.
    void AcertoValorContabilIPILctoFisCFOP()
    {
        // Each side has its own transaction and its own catch: if the exits fail with a database
        // error, the entries stay committed and only the exits report the problem.
        for (const auto &[lado, nome] : {std::pair{Entradas, "Entrada"}, {Saidas, "Saida"}})
            try {
                int64_t corrigidos = 0;
                TnTransacao transacao;
                // A document of 110 with IPI 10 is taken when its lines add up to 100. After the
                // repair they add up to 110, no longer 110 - 10, so a second run passes it over.
                ParaCada(
                    QString("Executando acertos nos lançamentos de ") + nome,
                    lado("select CODIGOEMPRESA, CHAVELCTOFIS#, VALORIPI from LCTOFIS# D where VALORIPI > 0 and VALORCONTABIL - VALORIPI = "
                         "(select sum(VALORCONTABILIMPOSTO) from LCTOFIS#CFOP C where C.CODIGOEMPRESA = D.CODIGOEMPRESA "
                         "and C.CHAVELCTOFIS# = D.CHAVELCTOFIS#) order by 1, 2"),
                    [&](const TnClientDataSet &documento) {
                        Progresso().ConfigurarProgressoParcial(0, 0, "Empresa:" + documento.Fields(0).AsVariant().AsString());
                        // Only the first line, by CFOP, tax and rate, gets the IPI. If it has 100
                        // with a base of 100, OUTRASIMPOSTO also grows by 10, so that both come to
                        // 110; if base, exempt and others already add up to 110, more than 100,
                        // only VALORCONTABILIMPOSTO grows.
                        corrigidos += ExecutarSQLDireto(
                            lado(
                                "update LCTOFIS#CFOP set VALORCONTABILIMPOSTO = coalesce(VALORCONTABILIMPOSTO, 0) + :IPI, "
                                "OUTRASIMPOSTO = coalesce(OUTRASIMPOSTO, 0) + iif(coalesce(BASECALCULOIMPOSTO, 0) + coalesce(ISENTASIMPOSTO, 0) "
                                "+ coalesce(OUTRASIMPOSTO, 0) > coalesce(VALORCONTABILIMPOSTO, 0), 0, :IPI) "
                                "where CODIGOEMPRESA = :EMPRESA and CHAVELCTOFIS# = :CHAVE order by CODIGOCFOP, TIPOIMPOSTO, ALIQIMPOSTO rows 1"),
                            {documento.Fields(2).AsVariant(), documento.Fields(0).AsVariant(), documento.Fields(1).AsVariant()});
                    });
                transacao.Commit();
                Contar(ntMsgConfirmacao, lado("LCTOFIS# - %1 lançamentos corrigidos"), corrigidos);
            } catch (const EDatabaseError &) {
                MsgTree(ntMsgErro, "Problemas ao salvar os dados!");
            }
    }

    /// They are doubles where the document has lines of its own establishment. Else they are all that it has, and follow it.
    void AcertoExcluirNatruzaPeloCodigoEstab()
    {
        Mostrar("Excluindo Detalhamento de Naturezas pela Filial inválida...");
        // Each fragment names the line as C, so a statement that takes one must use that alias.
        // "alheia" is a line whose establishment isn't its document's, "repetida" one whose
        // document also has lines of its own establishment. With a document of establishment 1,
        // lines of 2 are deleted if it has lines of 1, and otherwise become lines of 1.
        const QString doDocumento = "from LCTOFIS# D where D.CODIGOEMPRESA = C.CODIGOEMPRESA and D.CHAVELCTOFIS# = C.CHAVELCTOFIS#",
                      alheia = "not exists (select 1 " + doDocumento + " and D.CODIGOESTAB = C.CODIGOESTAB)",
                      repetida = alheia + " and exists (select 1 " + doDocumento
            + " and exists (select 1 from LCTOFIS#CFOP O where O.CODIGOEMPRESA = D.CODIGOEMPRESA "
              "and O.CHAVELCTOFIS# = D.CHAVELCTOFIS# and O.CODIGOESTAB = D.CODIGOESTAB))",
                      detalhes = "delete from LCTOFIS#CFOPDET T where exists (select 1 from LCTOFIS#CFOP C "
                                 "where C.CODIGOEMPRESA = T.CODIGOEMPRESA and C.CHAVELCTOFIS# = T.CHAVELCTOFIS# "
                                 "and C.CODIGOCFOP = T.CODIGOCFOP and C.TIPOIMPOSTO = T.TIPOIMPOSTO and C.ALIQIMPOSTO = T.ALIQIMPOSTO and "
            + repetida + ')',
                      linhas = "delete from LCTOFIS#CFOP C where " + repetida,
                      seguir = " C set CODIGOESTAB = (select D.CODIGOESTAB " + doDocumento + ") where " + alheia,
                      linhasSeguem = "update LCTOFIS#CFOP" + seguir;
        // The details are deleted before the lines through which they are found. The lines take
        // the document's establishment only after the deletions, so that what is still alien by
        // then is what has to be kept. The counts are read below by position: 2 and 3 for deleted
        // lines, 4 and 5 for lines that moved.
        const auto mudadas = // the details of exits don't name it
            ExecutarJuntos({Entradas(detalhes), Saidas(detalhes), Entradas(linhas), Saidas(linhas), Entradas(linhasSeguem),
                            Saidas(linhasSeguem), Entradas("update LCTOFIS#CFOPDET" + seguir)});
        Contar(ntMsgSQL, "Foram excluídas %1 naturezas inválidas nas entradas", mudadas[2]);
        Contar(ntMsgSQL, "Foram excluídas %1 naturezas inválidas nas saídas", mudadas[3]);
        if (const int64_t mantidas = mudadas[4] + mudadas[5]; mantidas > 0)
            Contar(ntMsgAviso, "Naturezas que passaram à filial do seu documento, pois ele não tem outras: %1", mantidas);
    }

    // ---- formulas

    void AcertoVariavelVlrContabilCFOPImposto() { AcertarRegras("CFOPIMPOSTO", "REGRABASECALCULO", "apurações dos impostos"); }
    void AcertoVariavelVlrContabilCFOPRegra() { AcertarRegras("CFOPREGRA", "REGRAOPERACAOFIS", "regras das naturezas"); }
    // R.* brings the key columns that Gravar needs, and the join adds whether the CFOP assesses
    // ICMS. If it does, the formula gets vlrContICMS, otherwise vlrContISS; a CFOP that assesses
    // both therefore goes to ICMS.
    void AcertarRegras(const QString &tabela, const QString &coluna, const char *onde)
    {
        int64_t corrigidas = 0;
        ParaCada(
            QString("Corrigindo a variável (VlrContabil) nas %1...").arg(onde),
            QString("select R.*, N.APURAICMS from %1 R join CFOP N on N.CODIGOEMPRESA = R.CODIGOEMPRESA and N.CODIGOESTAB = R.CODIGOESTAB "
                    "and N.CODIGOCFOP = R.CODIGOCFOP where upper(R.%2) like '%VLRCONTABIL%'")
                .arg(tabela, coluna),
            [&](const TnClientDataSet &regra) {
                corrigidas += Gravar(tabela, regra, coluna, ComVariavel(regra[coluna].AsString(), regra["APURAICMS"].AsString() == "1"));
            });
        Contar(ntMsgSQL, "Regras corrigidas: %1", corrigidas);
    }

    void AcertoVariavelVlrContabilTabCtbFis()
    {
        int64_t corrigidas = 0;
        // The first value is the end of the CFOP column that names the accounting table, as in
        // CODIGOTABCTBFISICMS. The order matters: a formula that serves an ICMS and an ISS nature
        // is rewritten by an ICMS pass, and no longer holds VLRCONTABIL when the ISS passes look
        // for it.
        for (const auto &[uso, icms] : {std::pair{"ICMS", true}, {"VLRCONTABIL", true}, {"ISS", false}, {"VLRCONTABIL", false}})
            ParaCada(
                "Corrigindo a variável (VlrContabil) nas tabelas contábeis...",
                QString(
                    "select T.* from TABELACTBFISLCTOCTB T join CFOP N on N.CODIGOEMPRESA = T.CODIGOEMPRESA and N.CODIGOTABCTBFIS%1 = T.CODIGOTABCTBFIS "
                    "where %2 and upper(T.REGRAVALORLCTOCTB) like '%VLRCONTABIL%'")
                    .arg(uso, icms ? "N.APURAICMS = '1'" : "N.APURAICMS = '0' and N.APURAISS = '1'"),
                [&](const TnClientDataSet &linha) {
                    corrigidas +=
                        Gravar("TABELACTBFISLCTOCTB", linha, "REGRAVALORLCTOCTB", ComVariavel(linha["REGRAVALORLCTOCTB"].AsString(), icms));
                });
        Contar(ntMsgSQL, "Regras corrigidas: %1", corrigidas);
    }

    // ---- payroll

    /// 1 for the first place of a contract and for a move to another establishment, 2 for a move within one.
    void AcertoTipoTransferenciaHistLocais()
    {
        int64_t alterados = 0;
        try {
            TnTransacao transacao;
            VariantList anterior;
            ParaCada("Corrigindo tipo da transferência (FuncLocal)...",
                     "select CODIGOEMPRESA, CODIGOFUNCCONTR, DATATRANSF, CODIGOESTAB, TIPOTRANSF from FUNCLOCAL order by 1, 2, 3",
                     [&](const TnClientDataSet &local) {
                         const VariantList lugar{local["CODIGOEMPRESA"].AsVariant(), local["CODIGOFUNCCONTR"].AsVariant(),
                                                 local["CODIGOESTAB"].AsVariant()};
                         // Compares a row with the one before it, which works only in the order of
                         // company, contract and date. Establishments 1, 1, 2, 2 of one contract
                         // give 1, 2, 1, 2. The empty list at the start equals no place, so the
                         // very first row gets 1.
                         if (const int tipo = std::exchange(anterior, lugar) == lugar ? 2 : 1; local["TIPOTRANSF"].AsInteger() != tipo)
                             alterados += Gravar("FUNCLOCAL", local, "TIPOTRANSF", tipo);
                     });
            transacao.Commit();
        } catch (const EDatabaseError &) {
            MsgTree(ntMsgErro, "Problema ao salvar registro alterados.");
            return;
        }
        if (alterados > 0)
            Contar(ntMsgConfirmacao, "Registros alterados no Histórico de Locais: %1", alterados);
    }

    void AcertoProvisoes()
    {
        Mostrar("Excluindo provisões posteriores a demissão do funcionário...");
        // Provisions after the dismissal go, except the one dated the first of the month in which
        // DATAPGTORESCCOMPL falls: for the 15th, 15 - 15 + 1 gives day 1. An employee with no
        // dismissal date loses none, as the comparison with null isn't true.
        const QString excluir = "delete from %1 P where exists (select 1 from FUNCIONARIO F where F.CODIGOEMPRESA = P.CODIGOEMPRESA "
                                "and F.CODIGOFUNCCONTR = P.CODIGOFUNCCONTR and P.COMPET > F.DATADEM and (F.DATAPGTORESCCOMPL is null "
                                "or P.COMPET <> F.DATAPGTORESCCOMPL - extract(day from F.DATAPGTORESCCOMPL) + 1))";
        const auto excluidas = ExecutarJuntos({excluir.arg("PROVISAOFERIAS"), excluir.arg("PROVISAO13")});
        Contar(ntMsgConfirmacao, "Provisões de férias excluídas: %1", excluidas[0]);
        Contar(ntMsgConfirmacao, "Provisões de 13º excluídas: %1", excluidas[1]);
    }

    struct TnHistorico {
        // Data is the column with a row's start date, which is part of the key. NoCalculo is the
        // column of FUNCPERCALCULO that holds the same date; it is null where there is none to
        // redirect.
        const char *Nome, *Tabela, *Data, *NoCalculo;
    };
    void AcertoHistoricoCargoEscalaLocalSalario()
    {
        constexpr TnHistorico Historicos[] = {{"Cargos", "FUNCCARGO", "DATAINICIAL", "DATACARGO"},
                                              {"Escalas", "FUNCESCALA", "DATAINICIAL", "DATAESCALA"},
                                              {"Locais/Filiais", "FUNCLOCAL", "DATATRANSF", "DATALOCAL"},
                                              {"Salários", "FUNCSALARIO", "DATAINICIAL", "DATASALARIO"},
                                              {"Adicional", "FUNCADICIONAL", "DATAINICIAL", nullptr}};
        for (const TnHistorico &historico : Historicos) {
            TnTransacao transacao;
            // Of several early rows the last one was in force at the admission: it comes first, and stays.
            ParaCada(
                QString("Corrigindo Histórico de %1...").arg(historico.Nome),
                QString(
                    "select F.DATAADM, H.CODIGOEMPRESA, H.CODIGOFUNCCONTR, H.%2 from %1 H join FUNCIONARIO F on F.CODIGOEMPRESA = H.CODIGOEMPRESA "
                    "and F.CODIGOFUNCCONTR = H.CODIGOFUNCCONTR where H.%2 < F.DATAADM order by 2, 3, 4 desc")
                    .arg(historico.Tabela, historico.Data),
                [&](const TnClientDataSet &linha) { LevarParaAdmissao(historico, linha); });
            transacao.Commit();
        }
    }
    // Tries to move the row to the admission date. A key violation means that the contract already
    // has a row there, perhaps the one moved just before. With an admission on the 10th and rows
    // of the 1st and 5th, the 5th moves to the 10th, and the 1st collides and is deleted.
    static void LevarParaAdmissao(const TnHistorico &historico, const TnClientDataSet &linha)
    {
        const Variant admissao = linha.Fields(0).AsVariant();
        const VariantList chave{linha.Fields(1).AsVariant(), linha.Fields(2).AsVariant(), linha.Fields(3).AsVariant()};
        const QString naData = "CODIGOEMPRESA = :EMPRESA and CODIGOFUNCCONTR = :CONTRATO and %1 = :DATA";
        try {
            UpDateValorCampo(historico.Tabela, historico.Data, admissao, naData.arg(historico.Data), chave);
        } catch (const EDatabaseError &erro) {
            if (ErroBanco(erro) != neKeyViolation)
                return;
            // The calculations that name the old date are pointed to the admission date before the
            // row goes, so that none is left with the date of a deleted row.
            if (historico.NoCalculo)
                UpDateValorCampo("FUNCPERCALCULO", historico.NoCalculo, admissao, naData.arg(historico.NoCalculo), chave);
            LimpaRegistro(historico.Tabela, naData.arg(historico.Data), chave);
        }
    }

    // ---- accounting

    void AcertoComplementoHistCtb()
    {
        constexpr char Arrumando[] = "Arrumando históricos contábeis...";
        std::map<int64_t, qsizetype> lugares;
        ParaCada(Arrumando, "select CODIGOHISTCTB, DESCRHISTCTB from HISTORICOCTB order by 1", [&](const TnClientDataSet &historico) {
            const QString texto = historico.Fields(1).AsString();
            // This check runs over every history before the first complement is written, so an
            // unbalanced one stops the repair with nothing changed.
            if (texto.count('[') != texto.count(']'))
                throw Exception(QString("Problema nos dicionários do histórico: %1 - %2").arg(historico.Fields(0).AsInteger()).arg(texto));
            lugares[historico.Fields(0).AsInteger()] = texto.count(']');
        });
        int64_t ajustes = 0;
        for (const auto empresas = ExecutarSQL("select CODIGOEMPRESA from CFGEMPRESACTB order by 1"); !empresas->Eof(); empresas->Next()) {
            TnTransacao transacao;
            ParaCada(
                Arrumando,
                QString(
                    "select CODIGOEMPRESA, CHAVELCTOCTB, CODIGOHISTCTB, COMPLHIST from LCTOCTB where CODIGOEMPRESA = %1 and COMPLHIST <> '' "
                    "and CODIGOHISTCTB is not null")
                    .arg(empresas->Fields(0).AsInteger()),
                [&](const TnClientDataSet &lcto) {
                    // A complement whose history isn't in the map stays as it is, since the number
                    // of its places isn't known.
                    const auto historico = lugares.find(lcto["CODIGOHISTCTB"].AsInteger());
                    const QString atual = lcto["COMPLHIST"].AsString(),
                                  novo = historico == lugares.end() ? atual : AjustarComplemento(atual, historico->second);
                    // An empty result, as from "A|" with no places, is stored as null.
                    if (novo != atual)
                        ajustes += Gravar("LCTOCTB", lcto, "COMPLHIST", novo.isEmpty() ? Variant() : Variant(novo));
                });
            transacao.Commit();
        }
        nShowMessage(QString("Foram realizada(s) %1 ajuste(s).").arg(ajustes));
    }

    /// An account with movement keeps its balances: without them, debits and credits no longer match.
    void AcertoLctoContaSinteticaSaldoCtb()
    {
        const char *const saldos[] = {"SALDOCTB", "SALDOCTBMENSAL", "SALDOCTBMENSALHIST", "SALDOCTBMOEDA", "SALDOCTBMOEDAMENSAL"};
        // The condition refers to the account as P, the alias of PLANOESPEC in the select below.
        // Tables with separate debit and credit columns are asked once for each.
        const auto naTabela = [](const char *tabela, const char *coluna = "CONTACTB") {
            return QString("exists (select 1 from %1 T where T.CODIGOEMPRESA = P.CODIGOEMPRESA and T.%2 = P.CONTACTB)").arg(tabela, coluna);
        };
        QStringList comSaldo;
        for (const char *tabela : saldos)
            comSaldo << naTabela(tabela);
        const QStringList comMovimento{naTabela("LCTOCTB", "CONTACTBDEB"), naTabela("LCTOCTB", "CONTACTBCRED"), naTabela("IMPLSALDOCTB"),
                                       naTabela("ZERAMENTOCTBMOEDA", "CONTACTBDEB"), naTabela("ZERAMENTOCTBMOEDA", "CONTACTBCRED")};
        int64_t excluidos = 0;
        TnTransacao transacao;
        ParaCada(
            "Excluindo Contas Sintéticas do Saldo Contábil...",
            QString(
                "select P.CODIGOEMPRESA, P.CONTACTB, P.DESCRCONTA, iif(%1, 1, 0) from PLANOESPEC P join CFGEMPRESACTB using (CODIGOEMPRESA) "
                "where P.TIPOCONTA = 1 and (%2) order by 1, 2")
                .arg(comMovimento.join(" or "), comSaldo.join(" or ")),
            [&](const TnClientDataSet &conta) {
                if (conta.Fields(3).AsInteger() == 1) {
                    MsgTree(ntMsgAviso,
                            QString("Empresa %1: a conta sintética %2 - %3 tem lançamentos ou saldo implantado, e mantém seus saldos.")
                                .arg(conta.Fields(0).AsInteger())
                                .arg(conta.Fields(1).AsInteger())
                                .arg(conta.Fields(2).AsString()));
                    return;
                }
                // Adds up the rows of all five tables, so the number told is of balance rows and
                // not of accounts.
                for (const char *tabela : saldos)
                    excluidos += LimpaRegistro(tabela, "CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA",
                                               {conta.Fields(0).AsVariant(), conta.Fields(1).AsVariant()});
            });
        transacao.Commit();
        MsgTree(ntMsgInformacao,
                excluidos > 0 ? QString("Lançamentos de contas Sintéticas excluídos: %1").arg(excluidos)
                              : "Nenhum lançamento de contas Sintéticas excluído");
    }

    // ---- bills

    void AcertoNumeroDuplicataEnt() { AcertoNumeroDuplicata(Entradas); }
    void AcertoNumeroDuplicataSai() { AcertoNumeroDuplicata(Saidas); }
    void AcertoNumeroDuplicata(const TnLado &lado)
    {
        Mostrar(QString("Corrigindo o Número da Duplicata em Relação as %1...").arg(lado.Nome));
        // Looks up the number on the bill itself. Dono differs by side: CODIGOPESSOA for entries,
        // CODIGOESTAB for exits. When the bill isn't found or has no number, the test against ''
        // isn't true and the instalment keeps what it has; coalesce lets an instalment with a null
        // number be filled. PARCELA also gets a new DATAHORALCTOFIS, PGTO doesn't.
        const QString numero = lado("(select NUMERODUPLICATA# from DUPLICATA# D where D.CODIGOEMPRESA = P.CODIGOEMPRESA and D.%1 = P.%1 "
                                    "and D.CHAVEDUPLICATA# = P.CHAVEDUPLICATA#)")
                                   .arg(lado.Dono),
                      alterar =
                          lado("update DUPLICATA#%1 P set NUMERODUPLICATA# = %2%3 where coalesce(NUMERODUPLICATA#, '') <> %2 and %2 <> ''");
        const auto alteradas =
            ExecutarJuntos({alterar.arg("PARCELA", numero, ", DATAHORALCTOFIS = CURRENT_TIMESTAMP"), alterar.arg("PGTO", numero, "")});
        ContarParcelas(lado, alteradas[0], alteradas[1]);
    }

    void AcertoFormatacaoNumeroDuplicata(const TnLado &lado)
    {
        Mostrar(QString("Corrigindo a Formatação do Número da Duplicata em Relação as %1...").arg(lado.Nome));
        // "123" becomes 22 spaces and 123. Numbers of 25 characters or more, and null ones, don't
        // meet the condition, so padded numbers aren't counted again by a second run.
        const QString alterar =
            lado("update DUPLICATA#%1 set NUMERODUPLICATA# = LPAD(NUMERODUPLICATA#, 25, ' ') where CHAR_LENGTH(NUMERODUPLICATA#) < 25");
        const auto alteradas = ExecutarJuntos({alterar.arg(""), alterar.arg("PARCELA"), alterar.arg("PGTO")});
        Contar(ntMsgSQL, QString("Foram alteradas %1 duplicatas a ") + lado.Verbo, alteradas[0]);
        ContarParcelas(lado, alteradas[1], alteradas[2]);
    }

    void ContarParcelas(const TnLado &lado, int64_t parcelas, int64_t pagas)
    {
        Contar(ntMsgSQL, QString("Foram alteradas %1 parcelas de duplicatas a ") + lado.Verbo, parcelas);
        Contar(ntMsgSQL, QString("Foram alteradas %1 parcelas pagas de duplicatas a ") + lado.Verbo, pagas);
    }

    // ---- persons

    void AcertoCPFCadastradoComoCNPJ()
    {
        const auto correcao = ExigirDMNovo<nZovDPCorrecaoCPFComoCNPJ_U::TnZovDPCorrecaoCPFComoCNPJ>("TnZovDPCorrecaoCPFComoCNPJ");
        // The first Executar only lists. Corrections are made from the window, and Alterados is
        // still 0 if the user closes it without saving.
        correcao->Executar();
        if (correcao->nClientDataSet.IsEmpty()) {
            MsgTree(ntMsgSQL, "Não foram encontrados registros de Pessoa com CPF cadastrado como CNPJ!");
            return;
        }
        Progresso().SetProgressoVisivel(0);
        ShowModal(*correcao);
        Contar(ntMsgSQL, "Registros de Pessoa com CPF cadastrado como CNPJ corrigidos: %1", correcao->Alterados);
    }
};
N_CLASSE(TnZovDPCorrecaoDiversa);

}
