/*
 * Answers who may act for a company on a given day, from rows that are read once per company and
 * kept in memory. SetCodigoEmpresa picks the company and reads its rows; the questions search that
 * list alone, so a company has to be set before them. Saving a grant or a certificate only raises
 * a flag, and the lists are dropped when a company is set next. ConflitoDeOutorga stands apart: it
 * asks the database directly.
 */
#include "nUtilOutorga_U.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"
#include <algorithm>

namespace nUtilOutorga_U {

namespace {

struct TMapOutorgado : TnMapa {
    N_CAMPO(CODIGOOUTORGADO);
    N_CAMPO(NOMEOUTORGADO);
    N_CAMPO(TIPOINSCR);
    N_CAMPO(INSCRFEDERAL);
    N_CAMPO(INICIOVIGENCIA);
    N_CAMPO(FINALVIGENCIA);
    N_CAMPO(GRUPOS);
    N_CAMPO(CERTIFDIGITAL);
    N_CAMPO(CERTIFDIGITALVENC);
};

TnOutorgado Ler(const TMapOutorgado &linha)
{
    // Text that isn't a number becomes goNenhum, and the order stays: "1;x; 3" gives 1, 0, 3.
    TGruposOutorga grupos;
    for (const QString &grupo : StrToStrArray(linha.GRUPOS.AsString(), ";"))
        grupos.push_back(TGrupoOutorga(VarToIntDef(Trim(grupo))));
    return {.CodigoOutorgado = linha.CODIGOOUTORGADO.AsInteger(),
            .NomeOutorgado = linha.NOMEOUTORGADO.AsString(),
            .TipoInscricao = int(linha.TIPOINSCR.AsInteger()),
            .InscricaoFederal = linha.INSCRFEDERAL.AsString(),
            .InicioVigencia = linha.INICIOVIGENCIA.AsDateTime(),
            .FinalVigencia = linha.FINALVIGENCIA.AsDateTime(),
            .Grupos = std::move(grupos),
            .CertificadoDigital = linha.CERTIFDIGITAL.AsString(),
            .CertificadoVencimento = linha.CERTIFDIGITALVENC.AsDateTime()};
}

// The time of day is dropped, so noon of a grant's last day still falls within the grant.
TDateTime DiaOuHoje(TDateTime data) { return data ? data.Data() : Date(); }

}

// Two periods overlap when each begins no later than the other ends: a grant until 30/06 clashes
// with one from 30/06, but not with one from 01/07. The certificate's own grants are left out, so
// that one being changed doesn't clash with itself.
QString ConflitoDeOutorga(int64_t empresa, int64_t certificado, TDateTime inicio, TDateTime final, const QString &grupos)
{
    const QStringList novos = SepararNomes(grupos);
    const auto outras = ExecutarSQL("select CO.INSCRFEDERAL, O.GRUPOS from OUTORGADO O "
                                    "join CERTIFICADOOUTORGA CO on CO.CODIGOCERTIFICADOOUTORGA = O.CODIGOCERTIFICADOOUTORGA "
                                    "where O.CODIGOEMPRESA = :EMPRESA and O.CODIGOCERTIFICADOOUTORGA <> :CERTIFICADO "
                                    "and O.FINALVIGENCIA >= :INICIO and O.INICIOVIGENCIA <= :FIM",
                                    {empresa, certificado, inicio, final});
    for (; !outras->Eof(); outras->Next())
        for (const QString &grupo : SepararNomes((*outras)["GRUPOS"].AsString()))
            if (novos.contains(grupo))
                return QString("O grupo \"%1\" já possui uma vigência cadastrada para o CPF/CNPJ %2 que causa conflito com a "
                               "vigência informada!")
                    .arg(NomeDoValor(GRUPOOUTORGA_STR, VarToIntDef(grupo)), (*outras)["INSCRFEDERAL"].AsString());
    return {};
}

TnUtilOutorga &nUtilOutorga() { return TnSingleton<TnUtilOutorga>::GetInstance(); }

TnUtilOutorga &nUtilOutorga(int64_t codigoEmpresa)
{
    nUtilOutorga().SetCodigoEmpresa(codigoEmpresa);
    return nUtilOutorga();
}

void TnUtilOutorga::SetCodigoEmpresa(int64_t codigo)
{
    empresa = codigo;
    // Waiting until now keeps the pointers already handed out valid while rows are being saved.
    if (std::exchange(alterados, false))
        LimparEmpresa(0);
    // A company without rows gets no entry in outorgados, so only lida spares it a second query.
    if (empresa == lida || outorgados.contains(empresa))
        return;
    // CarregarOutorgado takes the first match, so this order by code decides who is chosen.
    const auto linhas = ExecutarSQL(
        "select CO.CODIGOCERTIFICADOOUTORGA CODIGOOUTORGADO, CO.NOMEOUTORGADO, CO.TIPOINSCR, CO.INSCRFEDERAL, O.INICIOVIGENCIA, "
        "O.FINALVIGENCIA, O.GRUPOS, CO.CERTIFDIGITAL, CO.CERTIFDIGITALVENC from OUTORGADO O "
        "join CERTIFICADOOUTORGA CO on CO.CODIGOCERTIFICADOOUTORGA = O.CODIGOCERTIFICADOOUTORGA "
        "where O.CODIGOEMPRESA = :EMPRESA order by 1",
        {empresa});
    for (; !linhas->Eof(); linhas->Next())
        outorgados[empresa].push_back(Ler(linhas->PegarMapper<TMapOutorgado>()));
    lida = empresa;
}

void TnUtilOutorga::LimparEmpresa(int64_t codigo)
{
    std::erase_if(outorgados, [&](const auto &item) { return codigo == 0 || item.first == codigo; });
    // Otherwise SetCodigoEmpresa could take a cleared company for one already read and leave it
    // without grantees.
    lida = 0;
}

const std::vector<TnOutorgado> &TnUtilOutorga::DaEmpresa() const
{
    static const std::vector<TnOutorgado> nenhum;
    const auto lista = outorgados.find(empresa);
    return lista == outorgados.end() ? nenhum : lista->second;
}

const TnOutorgado *TnUtilOutorga::CarregarOutorgado(const TGruposOutorga &grupos, TDateTime data) const
{
    const TDateTime dia = DiaOuHoje(data);
    // Groups go before codes: if code 5 holds group 1 and code 3 holds group 7, asking for {1, 7}
    // gives 5.
    for (const TGrupoOutorga grupo : grupos)
        for (const TnOutorgado &outorgado : DaEmpresa())
            if (outorgado.InicioVigencia <= dia && dia <= outorgado.FinalVigencia && std::ranges::count(outorgado.Grupos, grupo))
                return &outorgado;
    return nullptr;
}

const TnOutorgado &TnUtilOutorga::Outorgado(const TGruposOutorga &grupos, TDateTime data) const
{
    if (const TnOutorgado *outorgado = CarregarOutorgado(grupos, data))
        return *outorgado;
    throw Exception("Empresa configurada para utilizar outorga, porém não possui uma outorga vigênte para o(s) grupo(s) de eventos(s).");
}

bool TnUtilOutorga::GerarEventoOutorgadoConsiderandoUltimaVigenciaVencida(const TGruposOutorga &grupos, TDateTime data) const
{
    TDateTime ultima;
    // The last day is taken over all groups. With grants ending 30/06 and 31/12/2023, a question
    // about 15/03/2024 is put for 31/12/2023, and a group that ended in June still gets false.
    for (const TnOutorgado &outorgado : DaEmpresa())
        ultima = std::max(ultima, outorgado.FinalVigencia);
    return EventoTemOutorgadoVigente(grupos, std::min(DiaOuHoje(data), ultima));
}

}
