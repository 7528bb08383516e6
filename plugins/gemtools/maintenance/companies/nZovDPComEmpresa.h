#pragma once
#include "nZovAcessoDosUsuarios.h"
#include "nZovManutencao.h"

namespace nZovManutencao {

/// The code change, merge or deletion of a company or an establishment.
class TnDPComEmpresa : public TnDPComTabelas {
protected:
    /// Takes in the reminders of the modules that keep these codes, in this order, in CODIGO1 and CODIGO2.
    static void SeguirAvisos(TnCopiarTabelas &tabelas, const QStringList &codigos);
    /// Reminders left by an earlier owner of the destination's code would stand in the way.
    void LimparAvisosDoDestino();

    /// Runs a change of code, which the users' filters follow.
    void TrocarCodigo(const TnLugar &origem, const TnLugar &destino);
    /// "12 - Aurora", or "12/2 - Aurora Filial".
    static QString NomeDe(const TnLugar &lugar);
    bool ConfirmaAgrupar(const TnLugar &origem, const TnLugar &destino) const;
    /// Runs a merge, and names the users whose filters tell the two apart. Assessments that lack the documents which came in are
    /// out of date then.
    void Agrupar(const TnLugar &origem, const TnLugar &destino, bool manterOrigem);
    /// After a merge that has kept it.
    void AvisarQueOrigemFica(const char *exclusao);

    /// Entries that are written anew get transactions that the destination doesn't have.
    static void SepararTransacoes(TnCopiarTabelas &tabelas, int64_t origem, int64_t destino);

    /// What still names a deleted company or establishment, as the users' filters do, must not find the next one in its place.
    static void AposentarCodigo(const TnLugar &lugar);
    /// The choice of the program can't stay on what is gone.
    void Esquecer(int64_t empresa, const Variant &estab = {}) const;
};

/// The credits of a company's assets name an establishment without its company, so that no relation leads to them.
QString DosBensDaEmpresa(int64_t empresa);

}
