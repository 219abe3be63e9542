using Varnolo.Art;
using Varnolo.Core.Utilities;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Prizes;

namespace Varnolo.LegacyBoard;

/// <summary>Adds a percentage of a currency to the prizes of the running game, as a separate prize that names its source.</summary>
internal sealed class CurrencyBonus : Prize.Source, PrizeManager.PrizesClaimedListener, IDisposable
{
    private readonly CurrencyBonusBuff _buff;
    private readonly PrizeManager _prizes;
    private readonly Affect<List<Prize>> _prizeAffect;

    public CurrencyBonus(CurrencyBonusBuff buff, PrizeManager prizes)
    {
        _buff = buff;
        _prizes = prizes;
        _prizeAffect = new((currentPrizes, _) => AddBonus(currentPrizes));
        prizes.PrizeAffectSet.AddAffect(_prizeAffect);
        prizes.AddPrizesClaimedListener(this);
    }

    public Prize.Descriptor GetSourceDescriptor() => new(_buff.Icon, Palette.Player);

    public void OnPrizesClaimed(IReadOnlyList<Prize> prizes) => Dispose();

    public void Dispose()
    {
        _prizes.PrizeAffectSet.RemoveAffect(_prizeAffect);
        _prizes.RemovePrizesClaimedListener(this);
    }

    /// <summary>Adds the bonus to the list, and returns the same list.</summary>
    private List<Prize>? AddBonus(List<Prize>? prizes)
    {
        // Bonuses come after the original prizes in the list, so Find returns the original one. Bonuses don't earn further bonuses.
        var originalPrize = prizes?.Find(prize => prize.PrizeType == Prize.Type.Currency && prize.CurrencyAmount.Currency == _buff.Currency);
        if (originalPrize == null) return prizes;
        var bonus = originalPrize.CurrencyAmount.Units * _buff.BonusPercent / 100;
        prizes!.Add(new Prize(_buff.Currency.OfAmount(bonus)) { AddedBy = this });
        return prizes;
    }
}
