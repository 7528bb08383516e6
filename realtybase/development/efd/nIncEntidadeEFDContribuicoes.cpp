/*
 * Rebuilds the records of one month from their stored rows and keeps the mark that says the month
 * was integrated. GerarDosEscritorios empties the result vectors, walks the selected offices and
 * calls GerarRegistrosEscrit for each, which appends the F200 records with their optional F205 and
 * F210 children and then the 1800 records. The rows become structs through the Colunas lists, and
 * what those lists lack is filled from joined tables. Competencia and the office filters must be
 * set before any of this runs.
 */
#include "nDateUtil.h"
#include "nIncColunasEFD.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilInclusao.h"

namespace nIncEntidadeEFDContribuicoes {

namespace {

// Both the check and the delete use this condition, so they mean the same row. Values are given in
// the order office, month.
const QString DoPeriodo = "CODIGOESCRIT = :ESCRIT and COMPETENCIA = :COMPETENCIA";

// The member's type picks the overload. The references are not const, so a member of another type,
// such as int, would not bind and needs its own overload.
void Atribuir(double &membro, const TField &campo) { membro = campo.AsFloat(); }
void Atribuir(int64_t &membro, const TField &campo) { membro = campo.AsInteger(); }
void Atribuir(QString &membro, const TField &campo) { membro = campo.AsString(); }
void Atribuir(TDateTime &membro, const TField &campo) { membro = campo.AsDateTime(); }

// Members that Colunas does not list keep their defaults, which is how Reg stays "F200" or "1800".
template <class Registro> Registro DaLinha(const TnClientDataSet &linha)
{
    Registro registro;
    Colunas(registro, [&](const char *nome, auto &membro) { Atribuir(membro, linha[nome]); });
    return registro;
}

// Locate moves the cursor of the shared child dataset, and DaLinha then reads that row. With no
// child for the key the result is nullopt, which differs from a record full of zeros.
template <class Registro> std::optional<Registro> Filho(TnClientDataSet &filhos, int64_t f200)
{
    return filhos.Locate("CODIGOEFDF200", f200) ? std::optional(DaLinha<Registro>(filhos)) : std::nullopt;
}

}

// With a Competencia in February 2024, Inicio and Fim give the 1st and the 29th, the two ends of
// the between in the queries.
TDateTime TnBaseEFDContribuicoes::Inicio() const { return StartOfTheMonth(Competencia); }
TDateTime TnBaseEFDContribuicoes::Fim() const { return EndOfTheMonth(Competencia).Data(); }

int64_t TnBaseEFDContribuicoes::EscritorioDaInscricao() const
{
    if (Trim(InscrFederal).isEmpty())
        return 0;
    const Variant escritorio = PegarValorCampo("ESCRITORIO E join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = E.CODIGOESCRIT",
                                               "E.CODIGOESCRIT", "P.INSCFEDERAL = :INSCRICAO", {Trim(InscrFederal)}, *Conexao);
    // An unknown inscription has to throw: a 0 would make CarregarDadosEscrit fall back to the
    // CodigoEscrit list and load other offices.
    if (escritorio.IsNull())
        throw Exception("Nenhuma empresa localizada para a inscrição federal " + InscrFederal);
    return escritorio.AsInteger();
}

std::unique_ptr<TnClientDataSet> TnBaseEFDContribuicoes::CarregarDadosEscrit() const
{
    const int64_t unico = EscritorioDaInscricao();
    // The address tables are left joined, so an office without a default address still appears,
    // with null city columns. Among several default addresses the lowest SEQ counts, which keeps
    // it to one address per office. The condition 1 = 1 gives the appended filter a where to
    // follow.
    return Ler(R"(
        select P.CODIGOPESSOAFIN, P.NOME, P.INSCFEDERAL, P.APELIDO, E.CODIGOENDERECO, M.CODIGOMUNICIPIO, M.NOMEMUNIC, M.SIGLAESTADO,
            nullif(M.CODIGORAIS, 0) CODIGORAIS, (select max(NOMEARQEFD) from OPCAOSISTEMA) NOMEARQEFD
        from PESSOAFINANCEIRO P
            join ESCRITORIO O on O.CODIGOESCRIT = P.CODIGOPESSOAFIN
            left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN
                and PE.SEQ = (select min(A.SEQ) from PESSOAENDERECO A where A.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN and A.PADRAO = '1')
            left join ENDERECO E on E.CODIGOENDERECO = PE.CODIGOENDERECO
            left join MUNICIPIO M on M.CODIGOMUNICIPIO = E.CODIGOMUNICIPIO
        where 1 = 1)"
                   + FiltroInclusion("P.CODIGOPESSOAFIN", unico ? QString::number(unico) : CodigoEscrit) + " order by 1",
               {});
}

void TnBaseEFDContribuicoes::GerarDosEscritorios()
{
    // Loaded before the vectors are cleared and outside the try, so an unknown inscription leaves
    // the earlier records in place and its message goes out unwrapped.
    const auto escritorios = CarregarDadosEscrit();
    Registro.clear();
    Registro1800.clear();
    const auto progresso = CriarProgresso();
    progresso->MostrarTexto("Iniciando processo de geração de dados...");
    try {
        for (; !escritorios->Eof(); escritorios->Next())
            GerarRegistrosEscrit(*escritorios, *progresso);
    } catch (const std::exception &erro) {
        throw Exception("Problema na geração dos registros!\r\nMensagem Original: " + MensagemDe(erro));
    }
}

void TnEFDContribuicoes::GerarRegistrosEscrit(const TnClientDataSet &e, TnFraProgresso &)
{
    // Aggregate initialization goes by position: these values must follow the order of the members
    // in TnEscritorio.
    const TnEscritorio escritorio{e["CODIGOPESSOAFIN"].AsInteger(), e["NOME"].AsString(),       e["INSCFEDERAL"].AsString(),
                                  e["SIGLAESTADO"].AsString(),      e["CODIGORAIS"].AsString(), e["NOMEARQEFD"].AsString(),
                                  e["APELIDO"].AsString()};
    LerF200(escritorio);
    Ler1800(escritorio);
}

void TnEFDContribuicoes::LerF200(const TnEscritorio &escritorio)
{
    const QString doMes = " where F.CODIGOESCRIT = :ESCRIT and F.COMPETENCIAEFD between :DE and :ATE";
    const VariantList valores{escritorio.Codigo, Inicio(), Fim()};
    // Reads the children of the whole month with one query per table, instead of one query per
    // sale. The development filter is not applied here; children of sales left out are simply not
    // looked up.
    const auto filhos = [&](const char *tabela) {
        return Ler(QString("select T.* from %1 T join VENDAEFDF200 F on F.CODIGOEFDF200 = T.CODIGOEFDF200").arg(tabela) + doMes, valores);
    };
    const auto f205 = filhos("VENDAEFDF205"), f210 = filhos("VENDAEFDF210");
    // The joins to VENDA and IMOVEL are required, while a unit without a development keeps its row
    // with a null NOMEEMPRE. The alias F must stay, since doMes refers to it.
    const auto linhas = Ler(R"(
        select F.*, V.TIPOOPERACAOINCORPORACAO, V.NUMEROCONTRATO, V.DATAVENDA, I.ORIGEMIMOVEL, E.NOMEEMPRE, E.INDICADORNATUREZA
        from VENDAEFDF200 F
            join VENDA V on V.CODIGOESCRIT = F.CODIGOESCRIT and V.CODIGOVENDA = F.CODIGOVENDA
            join IMOVEL I on I.CODIGOESCRIT = F.CODIGOESCRIT and I.CODIGOIMOVEL = F.CODIGOIMOVEL
            left join EMPREENDIMENTO E on E.CODIGOESCRIT = I.CODIGOESCRIT and E.CODIGOEMPREEND = I.CODIGOEMPREEND)"
                                + doMes + FiltroInclusion("I.CODIGOEMPREEND", CodigoEmpreend) + " order by F.CODIGOVENDA, F.CODIGOEFDF200",
                            valores);
    for (TnClientDataSet &f = *linhas; !f.Eof(); f.Next()) {
        // The reference holds only until the next emplace_back, which may move the vector's
        // elements, so r must not outlive this pass.
        TnRegistroF200 &r = Registro.emplace_back(DaLinha<TnRegistroF200>(f));
        r.Escritorio = escritorio;
        r.IndOper = PreencherEsquerda(f["TIPOOPERACAOINCORPORACAO"].AsString(), 2);
        r.UnidImob = PreencherEsquerda(f["ORIGEMIMOVEL"].AsString(), 2);
        // A unit without a development name is identified by its own description, already read by
        // DaLinha.
        r.IdentEmp = f["NOMEEMPRE"].AsString().isEmpty() ? r.DescUnidImob : f["NOMEEMPRE"].AsString();
        r.CpfCnpjAdqu = LimparStrToAlphaNumeric(r.CpfCnpjAdqu);
        r.NumCont = f["NUMEROCONTRATO"].AsString();
        r.DtOper = f["DATAVENDA"].AsDateTime();
        r.IndNaTemp = f["INDICADORNATUREZA"].AsInteger();
        // Needs CodigoEfdF200, which DaLinha has set above.
        r.RegistroF205 = Filho<TnRegistroF205>(*f205, r.CodigoEfdF200);
        r.RegistroF210 = Filho<TnRegistroF210>(*f210, r.CodigoEfdF200);
    }
}

void TnEFDContribuicoes::Ler1800(const TnEscritorio &escritorio)
{
    const auto linhas = Ler("select R.*, E.NOMEEMPRE, E.INSCRFEDERALEMPREEND from EMPREENDIMENTORETEFD1800 R "
                            "join EMPREENDIMENTO E on E.CODIGOESCRIT = R.CODIGOESCRIT and E.CODIGOEMPREEND = R.CODIGOEMPREEND "
                            "where R.CODIGOESCRIT = :ESCRIT and R.COMPETENCIARET between :DE and :ATE"
                                + FiltroInclusion("R.CODIGOEMPREEND", CodigoEmpreend) + " order by R.CODIGOEMPREEND",
                            {escritorio.Codigo, Inicio(), Fim()});
    for (TnClientDataSet &e = *linhas; !e.Eof(); e.Next()) {
        TnRegistroF1800 &r = Registro1800.emplace_back(DaLinha<TnRegistroF1800>(e));
        r.Escritorio = escritorio;
        r.IncImob = r.InscrFederalEmpreend = e["INSCRFEDERALEMPREEND"].AsString();
        // The pipe separates fields in the EFD text, so a name such as "A|B" becomes "A B".
        r.NomeEmpreend = AjustarTexto(e["NOMEEMPRE"].AsString());
    }
}

QString TnEFDContribuicoes::AjustarValor(double valor, int decimais)
{
    // Two decimals give the pattern "0.00"; zero decimals give "0", without a trailing point.
    return FormatFloat(decimais > 0 ? "0." + QString(decimais, u'0') : "0", RoundValor(valor, decimais));
}

bool TnEFDContribuicoes::ExistePeriodoIntegrado() const
{
    // The office comes from InscrFederal alone; the CodigoEscrit list plays no part in the mark.
    return PegarTemRegistro("VENDAAPURACAO", DoPeriodo, {EscritorioDaInscricao(), Competencia.Data()}, *Conexao);
}

void TnEFDContribuicoes::GravarPeriodoIntegrado() const
{
    // Resolved outside the try, so the error for an unknown inscription keeps its own text.
    const VariantList periodo{EscritorioDaInscricao(), Competencia.Data()};
    try {
        TnTransacao transacao(*Conexao);
        // Deleting first lets the month be marked again without a second row; the transaction
        // commits both steps together.
        LimpaRegistro("VENDAAPURACAO", DoPeriodo, periodo, *Conexao);
        // There is no column list, so the values rely on the table's column order: office, month,
        // mark.
        ExecutarSQLDireto("insert into VENDAAPURACAO values (?, ?, '1')", periodo, *Conexao);
        transacao.Commit();
    } catch (const std::exception &erro) {
        throw Exception("Problema ao atualizar o período apurado no Banco de Dados!\r\nMensagem Original: " + MensagemDe(erro));
    }
}

}
