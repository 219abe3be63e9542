using Varnolo.Config;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;

namespace Varnolo.Players.Prizes;

/// <summary>A prize from a chest, with its rarity.</summary>
public sealed record RarePrize(Prize Prize, Rarity Rarity)
{
    /// <param name="rewardItem">The reward from which the prize was created. The prize will remember it.</param>
    public RarePrize(Prize prize, Rarity rarity, RewardItem rewardItem) : this(prize, rarity) => prize.RewardItem = rewardItem;

    /// <summary>Returns the gems that the player gets instead of a cosmetic they already own.</summary>
    public RarePrize CashIn(AssetRepository assets)
    {
        if (Prize.PrizeType != Prize.Type.Ware)
        {
            Log.Error("Attempt to cash in prize which is not Cosmetic.");
            return this;
        }
        var currency = assets.GetStageasset<Currency>("jewel")!;
        var gems = currency.OfAmount(CosmeticItemsConfig.Instance.Data.GetGemConversion(Prize.Ware!.ID));
        return new RarePrize(new Prize(gems), Rarity);
    }

    public override string ToString() => $"{Prize}({Rarity})";
}
