namespace Varnolo.Players.Wallets;

/// <summary>
/// The IDs of the player's possessions. Lives, infinite lives and no-ads aren't wallet items; their IDs are used for images and events.
/// </summary>
public static class WalletConst
{
    public const string GemID = "gem";
    public const string CoinID = "coin";
    public const string BoostID = "boost";
    public const string AvatarCosmeticID = "avatar_cosmetic";
    public const string BoardCosmeticID = "board_cosmetic";
    public const string StoneCosmeticID = "stone_cosmetic";
    public const string LivesID = "lives";
    public const string InfiniteLivesID = "infinite_lives";
    public const string NoAdsID = "no_ads";

    /// <summary>Returns the wallet ID of a currency, which may have another ID in older code.</summary>
    public static string ConvertToWalletConst(string id) => id == "jewel" ? GemID : id;

    /// <summary>Whether the ID belongs to a type of cosmetic rather than to an item with a count.</summary>
    public static bool IsCosmetic(string? id) => id is AvatarCosmeticID or BoardCosmeticID or StoneCosmeticID;
}

/// <summary>The saved type names of wallet items.</summary>
public static class WalletItemType
{
    public const string Currency = "currency";
    public const string Cosmetic = "cosmetic";
    public const string Generic = "generic";
}
