#pragma once
#include "nDMClientDataSet.h"
#include "nExcecoes.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

/// Gives a classification that a person types without points those of its group's mask: the totals go by its levels.
inline void PontuarPeloGrupo(TnDMClientDataSet &cadastro, const QString &nome, std::function<QString(const QString &coluna)> mascara)
{
    cadastro.Campo(nome).OnSetText = [&cadastro, mascara](TField &campo, const QString &texto) {
        const QString digitada = texto.trimmed(), usual = "9.9.99.999";
        if (digitada.size() < 2 || digitada == campo.AsString()) {
            campo = digitada.isEmpty() ? Variant() : digitada;
            return;
        }
        const QString doGrupo = mascara("MASCGRUPO" + digitada.left(1)).trimmed(), molde = doGrupo.isEmpty() ? usual : doGrupo;
        if (digitada.contains(u'.')) {
            const QStringList niveis = digitada.split(u'.'), doMolde = doGrupo.split(u'.', Qt::SkipEmptyParts);
            for (qsizetype i = 1; i < std::min(niveis.size(), doMolde.size()); ++i) {
                if (niveis[i].size() <= doMolde[i].size())
                    continue;
                // The first account of a level says how long it is, whatever the mask. A longer one has older digits in it.
                const QString acima = digitada.left(1) + "[^.]*" + QString(".[^.]+").repeated(i - 1);
                const auto existe = [&](const QString &nivel) {
                    return PegarTemRegistro("PLANOESPEC", "CODIGOEMPRESA = ? and CLASSIFCONTA similar to ?",
                                            {cadastro.Campo("CODIGOEMPRESA").AsVariant(), acima + nivel});
                };
                if (existe(".%") && !existe(QString(".[^.]{%1}%").arg(niveis[i].size())))
                    throw EnField(campo, QString("\"%1\" não cabe na máscara %2 do grupo.").arg(digitada, doGrupo));
            }
            campo = digitada;
            return;
        }
        const qsizetype primeiroNivel = molde.section(u'.', 0, 0).size();
        const QString pontuada = FormatarClassificacao(molde, digitada);
        // A group that was begun without points goes on without them, with titles or without any.
        const bool semPontos = digitada.size() <= primeiroNivel
            || PegarValorCampo("PLANOESPEC", "sum(iif(CLASSIFCONTA containing '.', -1, 1))",
                               "CODIGOEMPRESA = ? and char_length(CLASSIFCONTA) > ? and CLASSIFCONTA starting with ?",
                               {cadastro.Campo("CODIGOEMPRESA").AsVariant(), primeiroNivel, digitada.left(primeiroNivel)})
                    .AsInteger()
                > 0;
        if (!semPontos && pontuada == digitada)
            throw EnField(campo, QString("\"%1\" não cabe na máscara %2 do grupo. Separe os níveis por pontos.").arg(digitada, molde));
        campo = semPontos ? digitada : pontuada;
    };
}
