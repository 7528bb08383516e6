/*
 * Answers from a company's LALUR options which taxes are assessed at a date, and under which code,
 * variation and accounting table. Most questions go through Opcao, which gives the row for the
 * date, and Imposto, which picks the columns of one tax. Operation checks and process names depend
 * on the year of DataInicial instead, so callers set it, like CodigoEmpresa, on the shared
 * instance beforehand.
 */
#include "nUtilLALUR_U.h"
#include "nExcecoes.h"
#include "nUtil.h"

using namespace nUtilCache_U;

namespace nUtilLALUR_U {

TnUtilLALUR &ControleLALUR() { return TnSingleton<TnUtilLALUR>::GetInstance(); }
void ControleLALURDestroy() { TnSingleton<TnUtilLALUR>::ReleaseInstance(); }

TnUtilLALUR::TnUtilLALUR() : TnUtilOpcao("LALUR")
{
    // With rows of 01/01/2015 and 01/01/2017, a day in 2016 gets the one of 2015.
    curOpcao.CommandText = TnTabelaOpcao("LALUR").Select(
        TMapOpcao(),
        "CODIGOEMPRESA = :EMPRESA and DATALALUR = (select max(DATALALUR) from OPCAOLALUR where CODIGOEMPRESA = :EMPRESA and DATALALUR <= :DATA)");
}

TDateTime TnUtilLALUR::ProcurarDataOpcao(TDateTime referencia, bool &podeApurar)
{
    const TDateTime opcao = ProcurarDataOpcao(referencia);
    podeApurar = !opcao.Vazia();
    return opcao;
}

int TnUtilLALUR::GetControlaPrejNOper(TDateTime data)
{
    const TMapOpcao &o = Opcao(data);
    const bool apura = o.APURAIRPJ.AsBoolean() || o.APURACSLL.AsBoolean();
    // Only a null falls back to 4; a stored 0 is returned as 0.
    return apura && !o.CONTROLAPREJNAOOPER.IsNull() ? int(o.CONTROLAPREJNAOOPER.AsInteger()) : 4;
}

TnImposto TnUtilLALUR::Imposto(TImposto imposto, TDateTime data)
{
    const TMapOpcao &o = Opcao(data);
    switch (imposto) {
    case IRPJ: return {o.APURAIRPJ, o.CODIGOIMPOSTOIRPJ, o.VARIACAOIMPOSTOIRPJ};
    case CSLL: return {o.APURACSLL, o.CODIGOIMPOSTOCSLL, o.VARIACAOIMPOSTOCSLL};
    // Both SCP taxes share one flag, and the annual ones below share that of their plain tax; only
    // code and variation differ.
    case IRPJSCP: return {o.APURAIRPJCSLLSCP, o.CODIGOIMPOSTOIRPJSCP, o.VARIACAOIMPOSTOIRPJSCP};
    case CSLLSCP: return {o.APURAIRPJCSLLSCP, o.CODIGOIMPOSTOCSLLSCP, o.VARIACAOIMPOSTOCSLLSCP};
    case IRPJAnual: return {o.APURAIRPJ, o.CODIGOIMPOSTOIRPJANU, o.VARIACAOIMPOSTOIRPJANU};
    case CSLLAnual: return {o.APURACSLL, o.CODIGOIMPOSTOCSLLANU, o.VARIACAOIMPOSTOCSLLANU};
    }
    return {};
}

bool TnUtilLALUR::Apura(TImposto imposto, TDateTime data, int64_t &codigo, int64_t &variacao)
{
    const TnImposto lido = Imposto(imposto, data);
    // Both are overwritten even when the tax isn't assessed, so the result must be checked before
    // using them.
    codigo = lido.Codigo;
    variacao = lido.Variacao;
    return lido.Apura;
}

int64_t TnUtilLALUR::TabelaDe(TImposto imposto, TDateTime data)
{
    // Follows the order of TImposto, whose value is the index. The annual taxes, 4 and 5, have no
    // table here and must not be passed.
    TnTabelaCtb *const tabelas[] = {&tabIRPJ, &tabCSLL, &tabIRPJSCP, &tabCSLLSCP};
    // Stores the present company and compares the former one in a single step; tables kept for
    // another company are dropped.
    if (std::exchange(empresaDasTabelas, CodigoEmpresa) != CodigoEmpresa)
        for (TnTabelaCtb *tabela : tabelas)
            tabela->Limpar();
    return TabelaCtb(*tabelas[imposto], Imposto(imposto, ProcurarDataOpcao(data)));
}

bool TnUtilLALUR::ApuraIPI(int64_t codigoEstab, TDateTime opcao)
{
    ipi.Carregar(CodigoEmpresa, codigoEstab, opcao.Data(), ForcaRefresh);
    return ipi["APURAIPI"].AsInteger() == 1;
}

bool TnUtilLALUR::ValidarCodigoOperacaoFis(const Variant &codigo)
{
    static const struct {
        int PrimeiroAno, UltimoAno;
        const char *Erro;
        std::vector<int64_t> Operacoes;
    } vigencias[] = {
        {0, 2008, "Operação válida somente até Dezembro de 2008!", {3307, 3336, 3537, 3548, 3574}},
        {2009,
         9999,
         "Operação válida somente a partir de Janeiro de 2009 !",
         {3006, 3007, 3033, 3034, 3083, 3084, 3177, 3213, 3232, 3233, 3366, 3367, 3368, 3583, 3584, 3586}},
        {0, 2009, "Operação válida somente até Dezembro de 2009!", {3372, 3533, 3549, 3563, 3554, 3337}},
        {2010, 9999, "Operação válida somente a partir de Janeiro de 2010!", {3250, 3251, 3252, 3387, 3388, 3389, 3399, 3391, 3392,
                                                                              3393, 3394, 3396, 3397, 3398, 3416, 3470, 3587, 3588,
                                                                              3589, 3591, 3592, 3593, 3594, 3597, 3598, 3599, 3601}},
    };
    ErroOperacao.clear();
    const int ano = YearOf(DataInicial);
    // A code is refused only if it is listed and the year lies outside its range: 3307 fails in
    // 2009, 3250 fails before 2010. Codes in no list pass in any year.
    for (const auto &vigencia : vigencias)
        if ((ano < vigencia.PrimeiroAno || ano > vigencia.UltimoAno) && InIntArray(codigo.AsInteger(), vigencia.Operacoes))
            ErroOperacao = vigencia.Erro;
    return ErroOperacao.isEmpty();
}

QString TnUtilLALUR::GetNameDMApuracao(int tipoImposto) const
{
    const char *imposto = tipoImposto == 1 ? "IRPJ" : tipoImposto == 2 ? "CSLL" : tipoImposto == 10 ? "IPI" : nullptr;
    if (!DataInicial || !imposto)
        throw Exception(
            "Problema ao retornar o DM referente a apuração! Verifique se está sendo informado a data inicial e/ou o tipo do imposto.");
    const int ano = YearOf(DataInicial);
    // Years to 2008 give 2007, 2009 and 2010 give 2010, 2011 gives 2012, 2012 gives 2013, and
    // later ones stay at 2014. CSLL in 2011 thus yields "TnFisDPApurarLalurCSLL2012".
    const int versao = ano < 2009 ? 2007 : ano <= 2010 ? 2010 : std::min(ano + 1, 2014);
    return QString("TnFisDPApurarLalur%1%2").arg(imposto).arg(versao);
}

}
