using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Offers;
using Varnolo.LiveOps.Streaks;
using Varnolo.LiveOps.Tournaments;
using Varnolo.Match.Online;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Settings;

namespace Varnolo.LiveOps.Notifications;

/// <summary>What a notification would tell the player now. The default value if it has nothing to tell.</summary>
/// <param name="DueIn">The time until it should be shown. Null if any time is suitable.</param>
/// <param name="ExpiresIn">The remaining time of what it's about. Null if that doesn't run out by itself.</param>
/// <param name="StaysValid">
/// Whether it's still true when it's due. Others may become outdated while the player is away or the machine is asleep, so they are checked again.
/// </param>
internal readonly record struct Reminder(bool IsEligible, TimeSpan? DueIn = null, TimeSpan? ExpiresIn = null, bool StaysValid = false);

/// <summary>Finds out what is waiting for the player.</summary>
internal sealed partial class Reminders() : BaseService(autoInitialize: false)
{
    [Injected] private partial OnlineModes OnlineModes { get; }
    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }
    [Injected] private partial AdCounterService AdCounterService { get; }
    [Injected] private partial GachaManager GachaManager { get; }
    [Injected] private partial PiggyBankManager PiggyBankManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial IStarTournamentService Tournaments { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    /// <summary>Returns what a notification of this type would tell the player now.</summary>
    public Reminder Find(NotificationType type, DateTime now)
    {
        switch (type)
        {
            case NotificationType.StoreChest:
                return new(AdCounterService.IsOnCooldown, DueIn: TimeSpan.FromSeconds(AdCounterService.GetRemainingSeconds()), StaysValid: true);
            case NotificationType.StarChest:
                return new(GachaManager.IsStarChestFull);
            case NotificationType.PiggyBankFull:
                return new(PiggyBankManager is { IsForSale: true, IsFull: true });
            case NotificationType.LivesFull:
                var regeneration = TimeSpan.FromSeconds((double)Lives.MissingCount * SagaLivesConfig.SecondsToRegenerateSagaLife);
                // The life that is reserved for the level in progress doesn't count as missing.
                return new(Lives.IsRegenerating, DueIn: regeneration, StaysValid: true);
            case NotificationType.PvPMode:
                return new(OnlineModes.IsPvPUnlocked && CharacterManager.Player.MultiplayerMatchesPlayed <= 0);
            case NotificationType.EventInfiniteLives:
                var infiniteLives = Lives.InfiniteRemainingDuration;
                return new(infiniteLives > TimeSpan.Zero, ExpiresIn: infiniteLives);
            case NotificationType.EventStreak:
                if (Streaks.Active is not { CurrentStreak: > 0 } streak) return default;
                return new(streak.EndDateTime > now, ExpiresIn: streak.EndDateTime - now);
            case NotificationType.StarTournamentReward:
                var timeUntilResult = Tournaments.GetTimeUntilResult();
                return new(timeUntilResult != null, DueIn: timeUntilResult, StaysValid: true);
            case NotificationType.StarTournamentChangeRank:
                var timeUntilReminder = Tournaments.GetTimeUntilOvertakenReminder();
                return new(timeUntilReminder != null, DueIn: timeUntilReminder, StaysValid: true);
            case NotificationType.StarTournamentEndingSoon:
                var timeUntilEndingSoon = Tournaments.GetTimeUntilEndingSoon();
                return new(timeUntilEndingSoon != null, DueIn: timeUntilEndingSoon);
            default:
                return default;
        }
    }

    protected override Task OnInitialize() =>
        Task.WhenAll(OnlineModes.Initialize(), PiggyBankManager.Initialize(), AdCounterService.Initialize(), GachaManager.Initialize());
}
