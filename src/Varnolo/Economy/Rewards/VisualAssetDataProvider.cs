using System.Diagnostics.CodeAnalysis;
using Varnolo.Config;
using Varnolo.Players.Wallets;

namespace Varnolo.Economy.Rewards;

/// <summary>The table of all types of collectibles, such as gems, boosts and boards.</summary>
internal interface IAssetDataProvider : IRemoteConfigDataProvider<CollectiblesConfigData>
{
    /// <summary>Returns where to find the pictures and the table for a type of collectible.</summary>
    /// <param name="typeId">One of <see cref="WalletConst"/>, in upper or lower case.</param>
    bool TryGetCollectiblesConfigIDs(string typeId, [NotNullWhen(true)] out CollectibleBaseData? data);
}

internal sealed class VisualAssetDataProvider : RemoteConfig<VisualAssetDataProvider, CollectiblesConfigData>, IAssetDataProvider
{
    private VisualAssetDataProvider() { }

    protected override string DataPath => "Data/Collectibles";
    protected override string RemoteConfigPath => "collectibles";

    public bool TryGetCollectiblesConfigIDs(string typeId, [NotNullWhen(true)] out CollectibleBaseData? data)
    {
        data = typeId.ToLowerInvariant() switch
        {
            WalletConst.GemID => Data.Gem,
            WalletConst.CoinID => Data.Coin,
            WalletConst.BoostID => Data.Boost,
            WalletConst.AvatarCosmeticID => Data.AvatarCosmetic,
            WalletConst.BoardCosmeticID => Data.BoardCosmetic,
            WalletConst.StoneCosmeticID => Data.StoneCosmetic,
            _ => null,
        };
        return data != null;
    }
}
