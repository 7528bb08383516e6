/*
 * Finds or adds the OUTRAEMPRESA row of a person and the OUTRAEMPEMP row that links it to one
 * company. The public calls that take a person's code first make ControlePessoa() find that
 * person; the search and the insert then read name and registration from that shared object.
 * Another search for a person in between would make them work on someone else.
 */
#include "nUtilOutraEmpresa_U.h"
#include "nDM.h"
#include "nUtilDB.h"
#include "nUtilPessoa_U.h"

using nUtilPessoa_U::ControlePessoa;

namespace nUtilOutraEmpresa_U {

namespace {

/// Open registries and consultations of the table show the new row.
void Inserir(const QString &tabela, const QString &colunas, const VariantList &valores, const char *cadastro, const char *consulta)
{
    // The new message names the table and keeps the original text. The refreshes below run only
    // when the insert went through.
    try {
        InsertRegistro(tabela, colunas, valores);
    } catch (const Exception &erro) {
        throw Exception(
            QString("Ocorreu um problema ao tentar inserir registros nas tabelas %1!\r\nMensagem original: %2\r\nOperação cancelada...")
                .arg(tabela, erro.Message()));
    }
    AtualizarDM(cadastro);
    AtualizarDM(consulta);
}

}

int64_t TnOutraEmpresa::BuscarOuInserirOutraEmpresa(int64_t codigoPessoa)
{
    if (!ControlePessoa().EncontrarPessoaPorCodigo(codigoPessoa))
        return 0;
    int64_t codigo = BuscarCodigoOutraEmpresa();
    if (codigo == 0)
        codigo = InserirOutraEmpresa();
    // Checked apart from the search, because other companies are shared: one added for company 1
    // is found again for company 2, which still needs a link of its own.
    if (!Ligada(codigo))
        InserirOutraEmpEmp(codigo);
    return codigo;
}

bool TnOutraEmpresa::PossuiCadastroOutraEmpEmp(int64_t codigoPessoa, bool inserir)
{
    if (!ControlePessoa().EncontrarPessoaPorCodigo(codigoPessoa))
        return false;
    const int64_t codigo = BuscarCodigoOutraEmpresa();
    // An other company added here gets a new code that has no link yet, so the answer is still
    // false.
    return Ligada(codigo == 0 && inserir ? InserirOutraEmpresa() : codigo);
}

int64_t TnOutraEmpresa::BuscarCodigoOutraEmpresa()
{
    // Who has no registration is known by the name.
    const Variant inscricao = ControlePessoa().GetValorCampo("INSCRFEDERAL");
    const bool semInscricao = inscricao.AsString().trimmed().isEmpty();
    // With several matches min picks the lowest code; with none it gives null, which is read as 0.
    // A missing registration may be stored as null or as empty text, and coalesce treats both
    // alike.
    return PegarValorCampo("OUTRAEMPRESA", "min(CODIGOOUTEMP)",
                           semInscricao ? "coalesce(INSCRFEDERAL, '') = '' and NOMEOUTEMP = :NOME" : "INSCRFEDERAL = :INSCRICAO",
                           {semInscricao ? ControlePessoa().GetValorCampo("NOMEPESSOA") : inscricao})
        .AsInteger();
}

bool TnOutraEmpresa::Ligada(int64_t codigo) const
{
    return PegarTemRegistro("OUTRAEMPEMP", "CODIGOEMPRESA = :EMPRESA and CODIGOOUTEMP = :OUTRA", {empresa, codigo});
}

int64_t TnOutraEmpresa::InserirOutraEmpresa()
{
    constexpr int CpfDaPessoa = 1, CpfDaOutraEmpresa = 4;
    const auto &pessoa = ControlePessoa();
    const int64_t tipo = pessoa.GetValorCampo("TIPOINSCR").AsInteger();
    const int64_t codigo = PegarCodigoVago("OUTRAEMPRESA", "CODIGOOUTEMP");
    // Kind 1 of a person is stored as 4; other kinds are copied, so 2 stays 2.
    Inserir("OUTRAEMPRESA", "CODIGOOUTEMP, DATAINICIAL, NOMEOUTEMP, TIPOINSCR, INSCRFEDERAL, PORTEEMP",
            {codigo, Date(), pessoa.GetValorCampo("NOMEPESSOA"), tipo == CpfDaPessoa ? CpfDaOutraEmpresa : tipo,
             pessoa.GetValorCampo("INSCRFEDERAL"), 1},
            "TnFpaDMOutraEmpresa", "TnFpaDCOutraEmpresa");
    return codigo;
}

void TnOutraEmpresa::InserirOutraEmpEmp(int64_t codigo) const
{
    // The lowest codes serve as defaults: of the local places 6 and 4 the link gets 4. Without a
    // row, 0 is stored.
    const int64_t tabela = PegarValorCampo("TABELACONTABIL", "min(CODIGOTABCTB)").AsInteger();
    const int64_t local = PegarValorCampo("LOCALCONTABIL", "min(CODIGOLOCALCTB)", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsInteger();
    Inserir("OUTRAEMPEMP", "CODIGOEMPRESA, CODIGOOUTEMP, DATAINICIAL, TIPOOUTEMP, POSSUIGPS, GPSRECEBIMENTOS, CODIGOTABCTB, CODIGOLOCALCTB",
            {empresa, codigo, Date(), movimento == "A" ? 3 : 2, "0", 1, tabela, local}, "TnFpaDMOutraEmpEmp", "TnFpaDCOutraEmpEmp");
}

}
