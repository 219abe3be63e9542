namespace Varnolo.Players.Wallets;

/// <summary>The ids of what a player has. Lives, infinite lives and no-ads are no wallet items; their ids serve pictures and events.</summary>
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

    /// <summary>The wallet's id for a currency that older code calls otherwise.</summary>
    public static string ConvertToWalletConst(string id) => id == "jewel" ? GemID : id;

    /// <summary>Whether cosmetics lie under the id, and nothing that is counted.</summary>
    public static bool IsCosmetic(string? id) => id is AvatarCosmeticID or BoardCosmeticID or StoneCosmeticID;
}

/// <summary>The kinds of wallet items as they are saved.</summary>
public static class WalletItemType
{
    public const string Currency = "currency";
    public const string Cosmetic = "cosmetic";
    public const string Generic = "generic";
}
