using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Economy;

/// <summary>Reports the gems and coins that players earn and spend, with the game mode they relate to.</summary>
public sealed partial class EconomyReports() : BaseService(autoInitialize: false)
{
    private const string Saga = "Saga";

    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial IPlayerStatsDataProvider PlayerStats { get; }
    [Injected] private partial ISaveGame SaveGame { get; }

    /// <param name="source">One of <see cref="EconomyTrackingConstants"/>.</param>
    public void GemsEarned(string source, int amount) => Tracking.Track(() => new GemsEarnEvent(Describe(source, amount, WalletConst.GemID)));

    /// <inheritdoc cref="GemsEarned"/>
    public void CoinsEarned(string source, int amount) => Tracking.Track(() => new CoinsEarnEvent(Describe(source, amount, WalletConst.CoinID)));

    /// <param name="source">One of <see cref="EconomyTrackingConstants"/>.</param>
    /// <param name="mode">The game mode that the gems were spent on. If null, the last one played.</param>
    public void GemsSpent(string source, int amount, string? mode = null) =>
        Tracking.Track(() => new GemsSpendEvent(Describe(source, -amount, WalletConst.GemID, mode)));

    public void CoinsSpent(string source, int amount) => Tracking.Track(() => new CoinsSpendEvent(Describe(source, -amount, WalletConst.CoinID)));

    protected override Task OnInitialize() => Task.CompletedTask;

    private EconomyTrackingEventData Describe(string source, int change, string currency, string? mode = null)
    {
        mode ??= PlayerStats.GetLastGameModePlayed();
        var gameNumber = mode == Saga ? SaveGame.NextLevel - 1 : PlayerStats.GetGameTypeGamesPlayed(mode);
        return new EconomyTrackingEventData(source, change, Wallet.GetAmount(currency), mode, gameNumber);
    }
}
