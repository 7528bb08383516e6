/*
 * Copies a user's three figures before the row is posted and writes them to USUARIOHISTORICO
 * afterwards. A new user's copy waits in incluido and takes its date from the dataset; a change is
 * held in novo and antigo, and a difference between them makes the person be asked. The accepted
 * date waits in DataInicialAlteracao until AlterarUsuarioHistorico uses it up, and without one no
 * row is written.
 */
#include "nUsuarioHistoricoControle_U.h"
#include "nDataHistorico.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nUsuarioHistorico_U;

namespace nUsuarioHistoricoControle_U {
namespace {

void Incluir(const TUsuarioHistorico &r)
{
    // The date is part of the key: none is day zero.
    ExecutarSQLDireto("insert into USUARIOHISTORICO (CODIGOUSUARIO, DATAHISTORICO, TEMPOTOLERANCIA, CUSTOHORA, HORADIARIA) "
                      "values (?, coalesce(cast(? as date), DATE '1899-12-30'), ?, ?, ?)",
                      {*r.CODIGOUSUARIO, *r.DATAHISTORICO, *r.TEMPOTOLERANCIA, *r.CUSTOHORA, *r.HORADIARIA});
}

}

void TUsuarioHistoricoControle::Preencher(TUsuarioHistorico &registro, Variant (TField::*valor)() const) const
{
    const TMapCdsUsuario &usuario = cdsUsuario->PegarMapper<TMapCdsUsuario>();
    // A column that the dataset lacks gives 0 for the new and the old value alike, so it can't
    // pass for a change.
    const auto ler = [&](const TnCampoMapa &campo) { return campo.Existe() ? (campo.Field().*valor)().AsFloat() : 0; };
    registro.CODIGOUSUARIO = CodigoUsuario;
    registro.TEMPOTOLERANCIA = ler(usuario.TEMPOTOLERANCIA);
    registro.CUSTOHORA = ler(usuario.CUSTOHORA);
    registro.HORADIARIA = ler(usuario.HORADIARIA);
}

TDateTime TUsuarioHistoricoControle::RetornarDataInicialAlteracao() { return PerguntarDataHistorico(); }

bool TUsuarioHistoricoControle::ValidarDataInicialAlteracao(TDateTime data)
{
    // Validar works on the member itself: it ends up with the date given last, or empty when the
    // person gave up.
    DataInicialAlteracao = data;
    return TnHistoricoDatado{"USUARIOHISTORICO", "CODIGOUSUARIO = :USUARIO", {CodigoUsuario}, "Usuario"}.Validar(DataInicialAlteracao);
}

// ---- a new user

void TUsuarioHistoricoControle::CriarUsuarioHistoricoInserir(TnClientDataSet &usuario)
{
    cdsUsuario = &usuario;
    // The figures are fixed here; the code and the date are filled in by InserirUsuarioHistorico.
    SetarValueCdsUsuarioHistorico(incluido.emplace());
}

void TUsuarioHistoricoControle::InserirUsuarioHistorico(TnClientDataSet &usuario)
{
    cdsUsuario = &usuario;
    if (!incluido)
        return;
    incluido->CODIGOUSUARIO = CodigoUsuario; // it may have got another one when it was written
    incluido->DATAHISTORICO = usuario.PegarMapper<TMapCdsUsuario>().DATAALTERACAO.AsDateTime().Data();
    // Emptied before the insert runs, so a second call adds no second row.
    Incluir(*std::exchange(incluido, {}));
}

// ---- a changed one

void TUsuarioHistoricoControle::CriarUsuarioHistoricoAlterar(TnClientDataSet &usuario)
{
    cdsUsuario = &usuario;
    // A date left from an earlier change must not be used for this one.
    DataInicialAlteracao = {};
    SetarNewValueCdsUsuarioHistorico(novo.emplace());
    SetarOldValueCdsUsuarioHistorico(antigo.emplace());
}

bool TUsuarioHistoricoControle::TeveValorAlteradoCamposUsuario(const TUsuarioHistorico &novo, const TUsuarioHistorico &antigo)
{
    return novo.TEMPOTOLERANCIA != antigo.TEMPOTOLERANCIA || novo.CUSTOHORA != antigo.CUSTOHORA || novo.HORADIARIA != antigo.HORADIARIA;
}

bool TUsuarioHistoricoControle::VerificarUsuarioHistoricoAlterar(TnClientDataSet &usuario)
{
    cdsUsuario = &usuario;
    DataInicialAlteracao = {};
    if (!novo || !antigo || !TeveValorAlteradoCamposUsuario(*novo, *antigo))
        return true;
    // When the person gives no date, the loop in Validar doesn't run and the answer is false.
    return ValidarDataInicialAlteracao(RetornarDataInicialAlteracao());
}

void TUsuarioHistoricoControle::AlterarUsuarioHistorico(TnClientDataSet &usuario)
{
    cdsUsuario = &usuario;
    // Taken out before anything can fail, so the next change starts without this date and record.
    const TDateTime data = std::exchange(DataInicialAlteracao, {});
    std::optional<TUsuarioHistorico> registro = std::exchange(novo, {});
    antigo.reset();
    if (!data || !registro)
        return;
    registro->DATAHISTORICO = data;
    TnTransacao transacao;
    // Makes room for a row of the same date: a second change from 01/04/2024 leaves one row of
    // that day, with the latest figures.
    LimpaRegistro("USUARIOHISTORICO", "CODIGOUSUARIO = :USUARIO and DATAHISTORICO = :DATA", {*registro->CODIGOUSUARIO, data});
    Incluir(*registro);
    transacao.Commit();
}

// Removes the user's rows of every date. The cause of a failure is replaced by one general
// message.
void TUsuarioHistoricoControle::ExcluirUsuarioHistorico(int64_t usuario)
{
    try {
        ExecutarSQLDireto("DELETE FROM USUARIOHISTORICO WHERE CODIGOUSUARIO = :pCodigoUsuario", {usuario});
    } catch (const Exception &) {
        throw Exception("Problema ao excluir o Histórico do usuário na tabela USUARIOHISTORICO");
    }
}

}
