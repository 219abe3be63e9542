using Varnolo.Online.Cloud;

namespace Varnolo.Save.Data;

/// <summary>
/// The part of the player's cloud document that providers fill. The class and property names are the names used in the cloud.
/// The document also has fields of the older save format, which aren't part of this class.
/// </summary>
public class GameState
{
    /// <summary>When the document was last saved.</summary>
    public Timestamp LastUpdated { get; set; }

    public FirestoreLiveEventData? LiveEventData { get; set; }
    public FirestoreTransactionsData? TransactionsData { get; set; }
    public FirestoreWalletData? WalletData { get; set; }
    public FirestoreStreakFusionData? StreakFusionData { get; set; }
    public FirestoreProgressData? ProgressData { get; set; }
    public FirestorePwfData? PlayWithFriendsData { get; set; }
    public FirestorePlayerStatsData? PlayerStatsData { get; set; }
    public FirestoreRatingSaveData? RatingSaveData { get; set; }
}

/// <summary>The names of the cloud document's fields and of the providers' records.</summary>
public static class Constants
{
    public const string LastUpdated = nameof(GameState.LastUpdated);
    public const string SaveId = "SaveId";

    /// <summary>The field for the <see cref="SaveHistory"/> of the document.</summary>
    public const string IncludedSaves = "HeldSaves";

    public const string LiveEventsFirstDisplayData = nameof(GameState.LiveEventData);
    public const string PaymentsData = nameof(GameState.TransactionsData);
    public const string WalletData = nameof(GameState.WalletData);
    public const string StreakFusionData = nameof(GameState.StreakFusionData);
    public const string SessionData = "SessionData";
    public const string ProgressData = nameof(GameState.ProgressData);
    public const string PwfData = nameof(GameState.PlayWithFriendsData);
    public const string PlayerStatsData = nameof(GameState.PlayerStatsData);
    public const string RatingSaveData = nameof(GameState.RatingSaveData);
    public const string SaveDataCollection = "user_saves";
}
