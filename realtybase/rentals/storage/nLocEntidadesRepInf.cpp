/*
 * Loads properties with their contracts, entries and owners, and stores and reads back receipts.
 * TnLote does the loading: one select for each table over a range of properties, each row handed
 * to a reader that takes its columns in order through TnColunas. THelperEvento keeps the office's
 * settings and events, so that a repository reads them once for all its loads. TReciboRepCds
 * writes receipts in bulk within a transaction and marks the fixed entries that they used up,
 * which later loads then leave out.
 */
#include "nLocEntidadesRepInf.h"
#include "nInserirLinhas.h"
#include "nDateUtil.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nLocEntidadeContrato;
using namespace nLocEntidadeRecibo;
using namespace nLocObjValorImovel;
using namespace zIriTipos;

namespace nLocEntidadesRepInf {

namespace {

/// The columns of a fetched row, one after the other. Within braces they are read from left to right.
class TnColunas {
public:
    // The position moves with each read, so the calls must follow the order of the select; a
    // column put in the middle shifts all that come after it. A reader that has used the first
    // columns itself passes where to go on.
    explicit TnColunas(TnSQLPreparado &linha, size_t primeira = 0) : linha(linha), proxima(primeira) {}

    int64_t Codigo() { return Proxima().AsInteger(); }
    int Numero() { return int(Codigo()); }
    bool Sim() { return Codigo() == 1; }
    double Valor() { return Proxima().AsFloat(); }
    TDateTime Data() { return Proxima().AsDateTime(); }
    QString Texto() { return Proxima().AsString(); }
    TAcumulador Sinal()
    {
        // Only 1 and -1 are cast; any other stored number becomes acNenhum instead of a value that
        // the enumeration lacks.
        const int64_t sinal = Codigo();
        return sinal == 1 || sinal == -1 ? TAcumulador(sinal) : acNenhum;
    }

private:
    Variant Proxima() { return linha.Valor(proxima++); }
    TnSQLPreparado &linha;
    size_t proxima;
};

/// The events as one office uses them, each read once.
class THelperEvento {
public:
    // Without a row for the office, Configurado stays false and Configuracao empty.
    explicit THelperEvento(int64_t codigoEscrit)
    {
        ParaCadaLinha("select CALCULOJUROMULTALOC, COBRANCATAXAADM, COBRANCATAXAADMPROG, CODIGOEVENTOPROP, CODIGOEVENTOINQUI, "
                      "CODIGOEVENTOBONIF, CODIGOEVENTOADMIN, CODIGOEVENTOIRRF, CODIGOEVENTORESCCONT "
                      "from EMPRESACONFIGURACAO where CODIGOESCRIT = :ESCRIT",
                      {codigoEscrit}, [this](TnSQLPreparado &linha) { CarregarContratoConfiguracao(TnColunas(linha)); });
    }

    // Set before the six events are looked up, so it can be true while Configuracao is still
    // empty. TnLote goes by this one when it decides whether to read entries.
    bool Configurado = false; ///< the office has its settings
    /// It is empty unless all six events are chosen.
    const std::shared_ptr<TEmpresaConfiguracao> Configuracao = std::make_shared<TEmpresaConfiguracao>();

    /// One with the code 0 when there is none.
    const TEvento &Evento(int64_t codigo)
    {
        // The entry is put in before the query. A code that is not found thus stays as an event
        // with code 0 and is not asked for again. References into the map hold when others are
        // added, so callers may keep them.
        const auto [lido, novo] = eventos.try_emplace(codigo, TEvento{.CalculoJuroMulta = modo});
        if (novo)
            ParaCadaLinha("select CODIGOEVENTO, INQUILINO, PROPRIETARIO, IMOBILIARIA, IRRF, TAXAMULTAEVENTO, TAXAJUROEVENTO "
                          "from EVENTO where CODIGOEVENTO = :EVENTO",
                          {codigo}, [&](TnSQLPreparado &linha) { SetarEventos(TnColunas(linha), lido->second); });
        return lido->second;
    }

private:
    static void SetarEventos(TnColunas c, TEvento &evento)
    {
        evento.CodigoEvento = c.Codigo();
        // In the order of the select.
        for (TAcumulador *sinal : {&evento.Inquilino, &evento.Proprietario, &evento.Imobiliaria, &evento.Irrf})
            *sinal = c.Sinal();
        evento.TaxaMultaEvento = c.Valor();
        evento.TaxaJuroEvento = c.Valor();
    }

    void CarregarContratoConfiguracao(TnColunas c)
    {
        Configurado = true;
        // Must come before the first call of Evento, which copies it into each event that it
        // keeps.
        modo = TnCalculoJuroMultaLoc(c.Numero());
        // Filled apart and copied at the end, so that the contracts sharing Configuracao see
        // either all six events or none.
        TEmpresaConfiguracao lida;
        lida.TaxaAdminEventoVar = TnCobrancaTaxaAdm(c.Numero());
        lida.TaxaAdminEventoProg = TnCobrancaTaxaAdm(c.Numero());
        // The order is that of the columns: CODIGOEVENTOPROP is the transfer, CODIGOEVENTOINQUI
        // the rent, and so on.
        for (TEvento *evento : {&lida.EventoRepasse, &lida.EventoAluguel, &lida.EventoBonificacao, &lida.EventoTaxaAdministrativa,
                                &lida.EventoIrrf, &lida.EventoMultaRescisao}) {
            *evento = Evento(c.Codigo());
            if (evento->CodigoEvento == 0)
                return;
        }
        // Set on this copy alone. The same event from Evento lacks the mark, which is why reading
        // a receipt back has to choose between the two.
        lida.EventoMultaRescisao.SohRescisao = dcSim;
        *Configuracao = lida;
    }

    TnCalculoJuroMultaLoc modo = mjPadrao;
    std::map<int64_t, TEvento> eventos;
};

/// Fills properties of one office. Each table is read once, from the lowest of their codes to the highest.
class TnLote {
public:
    // The list must not be empty and must be of one office, since the code of the first stands for
    // all. The properties are not owned and must outlive the lot.
    TnLote(const std::vector<TImovel *> &lista, THelperEvento &eventos) : eventos(eventos), codigoEscrit(lista.front()->CodigoEscrit)
    {
        for (TImovel *imovel : lista) {
            // Emptied first, so that loading again does not double the lists. If a code occurs
            // twice, only the last property with it is filled.
            imoveis[imovel->CodigoImovel] = imovel;
            imovel->SetContrato({});
            imovel->Contratos.clear();
            imovel->LctosFixos.clear();
            imovel->LctosProgramados.clear();
            imovel->Proprietarios.clear();
        }
    }

    void CarregarContratos()
    {
        // The numbers in the order count the property as column 1: running contracts first, by
        // code, then the ended ones from the latest date back. LerContrato depends on this. The
        // conditions on null leave out contracts without a configuration or a tenant, in spite of
        // the outer joins.
        Ler("T.CODIGOPESSOAFIN, T.CODIGOCONTRATO, coalesce(T.BAIXADO, '0'), T.DTBAIXA, P.NOME, F.DTREPASSE, F.DTVENCIMENTO, F.DTVENCBONIF, "
            "F.DTVENCMULTA, F.IRRF, F.REPASSE, F.VENCIMENTO, F.CONSIDERA",
            Contratos("CONTRATOCONFIGURACAO") + " left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN",
            "and F.CODIGOCONTRATO is not null and P.CODIGOPESSOAFIN is not null order by 4, 5 desc, 3", &TnLote::LerContrato);
        if (contratos.empty())
            return;
        try {
            // By contract and then by the code of the addendum, so that the last one read for a
            // contract is its newest code.
            Ler("T.CODIGOCONTRATO, F.CODIGOCONTRATOLOCACAO, F.DTVIGINI, F.DTVIGFIM, F.VLRALUGUEL, F.VLRBONIFICACAO, F.PERCMULTA, "
                "F.VLRTAXADMIN, F.PERTAXADMIN, F.VLRMULTACONTRATUAL",
                Contratos("CONTRATOLOCACAO"), "and F.CODIGOCONTRATO is not null order by 2, 3", &TnLote::LerAditamento);
        } catch (const Exception &erro) {
            // Names the property whose row was being read, or the lowest one if the query failed
            // before any row.
            throw Exception(QString("aqui: imovel: %1 %2").arg(atual).arg(erro.Message()));
        }
        // Only after all rows, when it is known which addendum is the last.
        for (const auto &[codigo, contrato] : contratos)
            AjustarUltimoAditamento(contrato->Aditamentos);
        if (eventos.Configurado)
            Ler("T.CODIGOCONTRATO, F.CODIGOEVENTO, F.DSEVENTOCALC, F.REGRACALCULO", Contratos("CONTRATOEVENTOCALC"),
                "and F.CODIGOEVENTO is not null order by F.CODIGOEVENTOCALC", &TnLote::LerCalculado);
    }

    void CarregarLctos()
    {
        if (!eventos.Configurado)
            return;
        // Only those that no receipt has used yet; GravarLinhas fills CODIGORECIBO when one does.
        Ler("T.CODIGOEVENTO, T.VLREVENTO, T.LCTOINQUI, T.SEQ, T.DTREFERENCIA, T.OBS, T.GERARRECIBOISOLADO", "LCTOFIXO T",
            "and T.CODIGORECIBO is null and T.CODIGOEVENTO is not null order by T.SEQ", &TnLote::LerFixo);
        // Not filtered for events: a missing one arrives as an event with code 0.
        Ler("T.VLREVENTO, T.DTINICIO, T.DTFIM, T.CALCPORP, T.LCTOINQUILINO, T.LCTOPROP, T.LCTOVAGO, T.OBS, T.EVINQUILINO, T.EVREPASSE, "
            "T.EVIMOVELVAGO, T.EVPROPRIETARIO",
            "LCTOPROGRAMADO T", "order by T.SEQ", &TnLote::LerProgramado);
    }

    void CarregarProprietarios()
    {
        // Only owners whose tie to the property has not been written off.
        Ler("T.CODIGOPESSOAFIN, P.NOME, T.PORCENTAGEM",
            "IMOVELPESSOA T left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = T.CODIGOPESSOAFIN",
            QString("and T.TIPOVINCULO = %1 and coalesce(T.BAIXA, '0') = '0' order by 2").arg(gpProprietario), &TnLote::LerProprietario);
    }

private:
    /// An outer join has the database start from the contracts, whatever it believes of the tables' sizes.
    static QString Contratos(const char *detalhe)
    {
        // A contract without such a detail still gives a row of nulls, so each caller must ask for
        // a column of F that is not null.
        return QString("CONTRATO T left join %1 F on F.CODIGOESCRIT = T.CODIGOESCRIT and F.CODIGOCONTRATO = T.CODIGOCONTRATO").arg(detalhe);
    }

    /// The first column of the select is the property; the reader gets the others.
    void Ler(const QString &colunas, const QString &tabelas, const QString &resto, void (TnLote::*ler)(TImovel &, TnColunas))
    {
        // The range may take in properties that were not asked for: with 10, 12 and 15, the rows
        // of 11 come too and are dropped in the lookup. The main table must be called T and have
        // the office and the property.
        atual = imoveis.begin()->first;
        ParaCadaLinha(QString("select T.CODIGOIMOVEL, %1 from %2 where T.CODIGOESCRIT = :ESCRIT and T.CODIGOIMOVEL between :DE and :ATE %3")
                          .arg(colunas, tabelas, resto),
                      {codigoEscrit, atual, imoveis.rbegin()->first}, [&](TnSQLPreparado &linha) {
                          atual = linha.Valor().AsInteger();
                          if (const auto imovel = imoveis.find(atual); imovel != imoveis.end())
                              (this->*ler)(*imovel->second, TnColunas(linha, 1));
                      });
    }

    // Works only with the order set in CarregarContratos. With one running contract and three
    // ended ones, the running one and the latest ended one stay. With three ended ones and none
    // running, the latest two stay, as the limit starts at two contracts.
    void LerContrato(TImovel &imovel, TnColunas c)
    {
        // All that run, and the last one that was written off.
        if (!imovel.TodosOsContratos && imovel.Contratos.size() >= 2 && imovel.Contratos.back()->DadosBaixa.Baixado())
            return;
        TContrato &contrato = *imovel.Contratos.emplace_back(std::make_shared<TContrato>(c.Codigo()));
        contrato.CodigoEscrit = codigoEscrit;
        contrato.CodigoContrato = c.Codigo();
        // Both columns are read even for a running contract, or the name would be taken from the
        // wrong one.
        const bool baixado = c.Sim();
        const TDateTime baixa = c.Data();
        if (baixado) // without a date it has ended all the same, long ago
            contrato.BaixarContrato(baixa ? baixa : TDateTime::DeDias(1));
        contrato.NomeInquilino = c.Texto();
        for (int *dia : {&contrato.DataRepasse, &contrato.DataVencAluguel, &contrato.DataVencBonificado, &contrato.DataVencMulta})
            *dia = c.Numero();
        contrato.CalcularIRRF = c.Texto() == "1";
        for (int *escolha : {&contrato.Repasse, &contrato.Vencimento, &contrato.Considera})
            *escolha = c.Numero();
        // All contracts of the office share this object.
        contrato.ConfiguracaoEventos = eventos.Configuracao;
        // The pointer holds as long as the property keeps the contract in its list. A contract
        // skipped above is missing here, and its details are skipped with it.
        contratos[contrato.CodigoContrato] = &contrato;
    }

    void LerAditamento(TImovel &, TnColunas c)
    {
        const auto achado = contratos.find(c.Codigo());
        if (achado == contratos.end())
            return;
        TContrato &contrato = *achado->second;
        // The addendum points back to its contract, which lies on the heap and does not move when
        // the list grows.
        contrato.Aditamentos.push_back(
            {&contrato, c.Codigo(), c.Data(), c.Data(), c.Valor(), c.Valor(), c.Valor(), c.Valor(), c.Valor(), c.Valor()});
        // Each row overwrites the one before, so the contract ends up with the dates of its last
        // addendum. They are copied before AjustarUltimoAditamento and so keep a 31st as it is
        // stored.
        contrato.DataInicioContrato = contrato.Aditamentos.back().DataVigInicial;
        contrato.DataFinalContrato = contrato.Aditamentos.back().DataVigFinal;
    }

    /// A renewal that ends on a 31st ends with the commercial month.
    static void AjustarUltimoAditamento(std::vector<TAditamento> &aditamentos)
    {
        if (aditamentos.size() < 2)
            return;
        TDateTime &fim = aditamentos.back().DataVigFinal;
        // After a term that ended on 31/12/2023, an end on 31/12/2024 becomes 30/12/2024. A single
        // addendum, or one that ends in the same month as the one before, is left alone.
        if (DayOf(fim) == 31 && StartOfTheMonth(fim) != StartOfTheMonth(aditamentos.rbegin()[1].DataVigFinal))
            fim -= 1;
    }

    void LerCalculado(TImovel &, TnColunas c)
    {
        if (const auto contrato = contratos.find(c.Codigo()); contrato != contratos.end())
            contrato->second->EventosCalculados.push_back({eventos.Evento(c.Codigo()), c.Texto(), c.Texto()});
    }

    void LerFixo(TImovel &imovel, TnColunas c)
    {
        imovel.LctosFixos.push_back({eventos.Evento(c.Codigo()), c.Valor(), c.Sim(), c.Codigo(), c.Data(), c.Texto(), TDicSimNao(c.Sim())});
    }

    void LerProgramado(TImovel &imovel, TnColunas c)
    {
        // Each call takes the next column: tenant, transfer, vacant property and owner, as in the
        // select.
        const auto evento = [&] { return eventos.Evento(c.Codigo()); };
        imovel.LctosProgramados.push_back(
            {c.Valor(), c.Data(), c.Data(), c.Sim(), c.Sim(), c.Sim(), c.Sim(), c.Texto(), evento(), evento(), evento(), evento()});
    }

    void LerProprietario(TImovel &imovel, TnColunas c)
    {
        imovel.Proprietarios.push_back(nLocEntidadeImovel::TProprietario{c.Codigo(), c.Texto(), c.Valor()});
    }

    THelperEvento &eventos;
    const int64_t codigoEscrit;
    // Sorted, as the first and the last key are the bounds of every select.
    std::map<int64_t, TImovel *> imoveis;
    std::unordered_map<int64_t, TContrato *> contratos;
    int64_t atual = 0; ///< the property that is being read
};

/// The events of each office that a repository was asked for.
class TnEventosPorEscritorio {
public:
    // The code is both the key and the argument of the constructor, which runs only the first
    // time. Settings changed later are not seen by a repository that already has them.
    THelperEvento &operator[](int64_t codigoEscrit) { return lidos.try_emplace(codigoEscrit, codigoEscrit).first->second; }

private:
    std::map<int64_t, THelperEvento> lidos;
};

class TContratoRepCds : public IContratoRep {
public:
    void save(const TContrato &contrato) override
    {
        // Stores only the end of the contract. One that has already ended keeps its first date,
        // since the condition then finds no row.
        ExecutarSQLDireto("update CONTRATO set BAIXADO = '1', DTBAIXA = :DATA "
                          "where CODIGOCONTRATO = :CONTRATO and CODIGOESCRIT = :ESCRIT and coalesce(BAIXADO, '0') = '0'",
                          {contrato.DadosBaixa.Data, contrato.CodigoContrato, contrato.CodigoEscrit});
    }

    std::vector<std::shared_ptr<TContrato>> FindByImovel(int64_t codigoImovel, int64_t codigoEscrit) override
    {
        // Serves only to collect the contracts; they are shared and outlive it. Entries and owners
        // are not read.
        TImovel imovel(codigoImovel);
        imovel.CodigoEscrit = codigoEscrit;
        TnLote({&imovel}, eventos[codigoEscrit]).CarregarContratos();
        return imovel.Contratos;
    }

private:
    TnEventosPorEscritorio eventos;
};

class TImovelRepCds : public IImovelRep {
public:
    void Carregar(const TListaImoveis &imoveis) override
    {
        std::vector<TImovel *> lista;
        for (const auto &imovel : imoveis)
            lista.push_back(imovel.get());
        // A lot cannot be made from an empty list.
        if (!lista.empty())
            CarregarLote(lista);
    }

    void Carregar(TImovel &imovel) override { CarregarLote({&imovel}); }

    // Only the object with its codes; nothing is read.
    std::shared_ptr<TImovel> Criar(int64_t codigoImovel, int64_t codigoEscrit) override
    {
        const auto imovel = std::make_shared<TImovel>(codigoImovel);
        imovel->CodigoEscrit = codigoEscrit;
        return imovel;
    }

    // Never null: a property without rows comes back with empty lists.
    std::shared_ptr<TImovel> Find(int64_t codigoImovel, int64_t codigoEscrit) override
    {
        const auto imovel = Criar(codigoImovel, codigoEscrit);
        Carregar(*imovel);
        return imovel;
    }

    // Open to the reading of receipts, so that it uses the events already loaded with the
    // property.
    TnEventosPorEscritorio Eventos;

private:
    void CarregarLote(const std::vector<TImovel *> &lista)
    {
        TnLote lote(lista, Eventos[lista.front()->CodigoEscrit]);
        lote.CarregarContratos();
        lote.CarregarLctos();
        lote.CarregarProprietarios();
    }
};

class TReciboRepCds : public IReciboRep {
public:
    void Save(TRecibo &recibo) override
    {
        TnTransacao transacao;
        // A receipt that has a code is inserted under it; nothing here replaces stored rows. The
        // new code is set only after the commit, so a failure leaves the receipt as it was.
        const int64_t codigo = recibo.CodigoRecibo != 0 ? recibo.CodigoRecibo : ProximoCodigo(recibo);
        Gravar({&recibo}, codigo);
        transacao.Commit();
        recibo.CodigoRecibo = codigo;
    }

    void Save(const TListaRecibos &recibos) override
    {
        if (recibos.empty())
            return;
        std::vector<TRecibo *> gravados;
        // Receipts without values are not stored and keep the code they had.
        for (const auto &recibo : recibos)
            if (recibo->TemValores())
                gravados.push_back(recibo.get());
        TnTransacao transacao;
        // One office for the whole list, that of the first receipt.
        const int64_t primeiro = ProximoCodigo(*recibos.front());
        Gravar(gravados, primeiro);
        transacao.Commit();
        // The same order as in Gravar: with 51 as the first code, three receipts get 51, 52 and
        // 53.
        for (int64_t codigo = primeiro; TRecibo * recibo : gravados)
            recibo->CodigoRecibo = codigo++;
    }

    std::unique_ptr<TRecibo> Find(int64_t codigoRecibo, int64_t codigoEscrit) override
    {
        const QString chave = "CODIGOESCRIT = :ESCRIT and CODIGORECIBO = :RECIBO";
        const Variant gravado =
            PegarValorCampo("RECIBO", "CODIGOIMOVEL, DTREFERENCIA, RESCISAO, CODIGOCONTRATO", chave, {codigoEscrit, codigoRecibo});
        // There is no such receipt.
        if (gravado[0].IsNull())
            return {};
        TImovelRepCds imoveis;
        auto recibo = std::make_unique<TRecibo>(
            TReferencia{codigoEscrit, imoveis.Find(gravado[0].AsInteger(), codigoEscrit), gravado[1].AsDateTime()},
            TDicSimNao(gravado[2].AsBoolean()));
        // If the contract is not among those loaded, none is chosen here.
        for (const auto &contrato : recibo->Referencia.Imovel->Contratos)
            if (contrato->CodigoContrato == gravado[3].AsInteger())
                recibo->Referencia.Imovel->SetContrato(contrato);
        recibo->CodigoRecibo = codigoRecibo;
        recibo->CodigoEscrit = codigoEscrit;
        recibo->CodigoImovel = gravado[0].AsInteger();
        THelperEvento &eventos = imoveis.Eventos[codigoEscrit];
        const TEvento &multa = eventos.Configuracao->EventoMultaRescisao;
        // In the order in which the lines were written.
        ParaCadaLinha("select CODIGOPESSOAFIN, CODIGOEVENTO, TIPOPESSOA, OPERACAO, VLRLANC, OBSERVACAO from RECIBOEVENTO where " + chave
                          + " order by SEQ",
                      {codigoEscrit, codigoRecibo}, [&](TnSQLPreparado &lida) {
                          TnColunas c(lida);
                          // Read ahead of the call below, because the order in which arguments are
                          // evaluated is not fixed and the columns would be mixed up.
                          const int64_t pessoa = c.Codigo(), evento = c.Codigo();
                          TReciboEvento &linha = recibo->CriarReciboEvento(
                              pessoa, evento == multa.CodigoEvento ? multa : eventos.Evento(evento), TTipoGrupoPessoa(c.Numero()));
                          linha.Operacao = TOperacao(c.Sinal());
                          linha.ValorLancado = c.Valor();
                          linha.Observacao = c.Texto();
                      });
        return recibo;
    }

private:
    static int64_t ProximoCodigo(const TRecibo &recibo)
    {
        return PegarProximoCodigo("RECIBO", "CODIGORECIBO", "CODIGOESCRIT = :ESCRIT", {recibo.Referencia.CodigoEscrit});
    }

    /// With the codes from that one on. Their rows go many with each statement, those of the receipts first.
    void Gravar(const std::vector<TRecibo *> &recibos, int64_t primeiro)
    {
        const auto progresso = CriarProgresso();
        // Each receipt counts twice, once for its own row and once for its lines.
        progresso->ConfigurarProgressoTotal(0, 2 * int(recibos.size()), "Gravando Recibo");
        const TDateTime agora = Now();
        // The values given to Incluir below must keep this order.
        TnInserirLinhas capas("RECIBO",
                              {"CODIGOESCRIT", "CODIGORECIBO", "CODIGOIMOVEL", "CODIGOCONTRATO", "CODIGOCONTRATOLOCACAO", "DTLANCAMENTO",
                               "DTREFERENCIA", "DTVENCIMENTO", "DTVENCMULT", "DTVENCBONIF", "DTREPASSE", "VLRALUGUEL", "VLRBONIFICADO",
                               "VLRMULTA", "VLREPASSE", "RESCISAO"});
        capas.Fixar("LCTSYS", "1");
        for (int64_t codigo = primeiro; const TRecibo *recibo : recibos) {
            // There may be no addendum for that date; the column is then null.
            const TAditamento *aditamento = recibo->Contrato().BuscaAditivo(recibo->Referencia.DataReferencia);
            capas.Incluir({recibo->Referencia.CodigoEscrit, codigo++, recibo->Referencia.Imovel->CodigoImovel,
                           recibo->Contrato().CodigoContrato, aditamento ? Variant(aditamento->CodigoContratoLocacao) : Variant(), agora,
                           recibo->Referencia.DataReferencia, recibo->DataVencimento(), recibo->DataVencimentoMulta(),
                           recibo->DataVencimentoBonificado(), recibo->DataRepasse(), recibo->ValorAluguel(), recibo->ValorBonificado(),
                           recibo->AluguelComMulta(), recibo->ValorRepasse(), recibo->Recisao});
            progresso->IncProgressoTotal();
        }
        // Sends what is still waiting, so that the receipts exist before their lines and before a
        // fixed entry refers to them.
        capas.Concluir();

        const QStringList colunas{"CODIGOESCRIT", "CODIGORECIBO", "SEQ",          "CODIGOPESSOAFIN", "CODIGOEVENTO",
                                  "OPERACAO",     "VLRLANC",      "DTLANCAMENTO", "DATAHORAALTER",   "TIPOPESSOA"};
        TnInserirLinhas semTexto("RECIBOEVENTO", colunas), comTexto("RECIBOEVENTO", colunas + QStringList{"OBSERVACAO"});
        semTexto.Fixar("OBSERVACAO", "''"); // most of them: far more fit into a statement without the long column
        // Counts again from the same code in the same order, which ties the lines to their
        // receipts.
        for (int64_t codigo = primeiro; const TRecibo *recibo : recibos) {
            GravarLinhas(*recibo, codigo++, agora, semTexto, comTexto);
            progresso->IncProgressoTotal();
        }
        semTexto.Concluir();
        comTexto.Concluir();
    }

    void GravarLinhas(const TRecibo &recibo, int64_t codigo, TDateTime agora, TnInserirLinhas &semTexto, TnInserirLinhas &comTexto)
    {
        constexpr int TamanhoObservacao = 2000;
        const int64_t escrit = recibo.Referencia.CodigoEscrit;
        // Counts only lines with a value, so that the stored sequence has no gaps.
        int seq = 0;
        for (const TReciboEvento &linha : recibo.Eventos) {
            if (!linha.TemValor())
                continue;
            VariantList valores{
                escrit, codigo, ++seq,           linha.CODIGOPESSOAFIN, linha.Evento.CodigoEvento, linha.Operacao, linha.ValorLancado,
                agora,  agora,  linha.TipoPessoa};
            // Goes last, as OBSERVACAO is the last column of comTexto; longer texts are cut.
            if (!linha.Observacao.isEmpty())
                valores.push_back(linha.Observacao.left(TamanhoObservacao));
            (linha.Observacao.isEmpty() ? semTexto : comTexto).Incluir(valores);
            // Marks the entry as used, in the same transaction as the receipt. A line without a
            // value was skipped above, so its entry stays open for a later receipt. 0 means that
            // the line does not come from a fixed entry.
            if (linha.SequenciaOrigemFixo != 0)
                consumirFixo.Params({codigo, escrit, recibo.Referencia.Imovel->CodigoImovel, linha.SequenciaOrigemFixo}).Executar();
        }
    }

    // Prepared once with the repository and run for each entry used. The parameters go by
    // position.
    TnSQLPreparado consumirFixo =
        nDMConexao.Preparar("update LCTOFIXO set CODIGORECIBO = ? where CODIGOESCRIT = ? and CODIGOIMOVEL = ? and SEQ = ?");
};

}

// Each call gives a new repository with its own store of events; two of them share nothing.
std::unique_ptr<IContratoRep> TFabricaRepCds::CriarContratoRep() { return std::make_unique<TContratoRepCds>(); }
std::unique_ptr<IImovelRep> TFabricaRepCds::CriarImovelRep() { return std::make_unique<TImovelRepCds>(); }
std::unique_ptr<IReciboRep> TFabricaRepCds::CriarReciboRep() { return std::make_unique<TReciboRepCds>(); }

}
