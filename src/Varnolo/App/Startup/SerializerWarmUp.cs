using Newtonsoft.Json.Linq;
using Varnolo.Core.Containers;
using Varnolo.Core.Files;
using Varnolo.Economy.CustomerServices;
using Varnolo.Economy.Payments;
using Varnolo.LiveOps.Rating;
using Varnolo.LiveOps.Schedule;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Online;
using Varnolo.Online;
using Varnolo.Players.OlderSave;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Sessions;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Save.Data;
using Varnolo.Save.Providers;
using Varnolo.Settings;

namespace Varnolo.App.Startup;

/// <summary>
/// Works out in the background how the larger records are serialised. Otherwise the first save, which happens while the player waits for the menus, would take
/// several frames.
/// </summary>
internal static class SerializerWarmUp
{
    /// <summary>Prepares for reading the build settings, which the first services need immediately.</summary>
    public static void LearnSettings() => JsonText.ResolveContracts(typeof(StringDataSet));

    public static IReadOnlyCollection<Type> Learn() => JsonText.ResolveContracts(
        typeof(PlayerProfile), typeof(Dictionary<string, object>), typeof(OlderGameState), typeof(JValue), typeof(SagaProgression), typeof(SagaLives),
        typeof(PlayerStats), typeof(SerializablePlayerSessionData), typeof(InterstitialAdsData), typeof(AdsBlockerSaveData), typeof(SerializationContainer),
        typeof(FirestoreWalletData), typeof(FirestoreProgressData), typeof(PlayerStatsData), typeof(SessionsData), typeof(RatingSaveData),
        typeof(StarTournamentSaveData), typeof(StreakFusionSaveData), typeof(List<CustomerServiceReward>), typeof(Dictionary<string, List<RewardItem>>),
        typeof(FirestoreLiveEventData), typeof(FirestorePlayerStatsData), typeof(FirestorePwfData), typeof(FirestoreRatingSaveData), typeof(FirestoreSession),
        typeof(FirestoreStreakFusionData), typeof(FirestoreTransactionsData), typeof(GameSettings.Document), typeof(MultiplayerProfile),
        typeof(TransactionForms.SerializableLog), typeof(FirstDisplayForms.SavedText), typeof(PwfSaveDataProvider.StoredRooms));
}
