/*
 * Applies the result of an online duel to the player. Settle changes the trophies first, then
 * either spends a life and stops, or pays coins and tracks them. It returns the trophy change and
 * the coins; without a league service both are 0, but a loss still costs a life.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.LegacyBoard;

/// <summary>What an online duel wins and costs: trophies either way, coins for a win, a life for a loss.</summary>
internal sealed class OnlineStakes(ServiceDependencyResolver services)
{
    private readonly CharacterManager _characterManager = services.GetDependency<CharacterManager>();
    private readonly IWalletDataProvider _wallet = services.GetDependency<IWalletDataProvider>();
    private readonly Lives _lives = services.GetDependency<Lives>();
    private readonly IPlayerStatsDataProvider _playerStats = services.GetDependency<IPlayerStatsDataProvider>();
    private readonly VarnoloTrackingServiceManager _tracking = services.GetDependency<VarnoloTrackingServiceManager>();
    private readonly ILeagues? _leagues = services.GetDependency<ILeagues>();

    public (int Trophies, int Coins) Settle(bool isWon, int opponentTrophies)
    {
        var player = _characterManager.Player;
        var trophies = _leagues?.GetTrophyEarnedResult(isWon, player.Trophies, opponentTrophies) ?? 0;
        // The total stops at zero, but the returned change isn't shortened: 5 trophies and a
        // result of -8 leave 0, and -8 is returned.
        player.SetTrophies(Math.Max(0, player.Trophies + trophies));
        if (!isWon)
        {
            _lives.TrySpend();
            return (trophies, 0);
        }
        // Looked up after SetTrophies, so the reward depends on the total that includes this win.
        var coins = _leagues?.GetCoinRewardForLeague(player.Trophies) ?? 0;
        _wallet.AddAmount(WalletConst.CoinID, coins);
        var gameMode = $"{GameType.PvP}";
        // The balance is read after AddAmount, so the event reports it with the new coins.
        _tracking.Track(() => new CoinsEarnEvent(new EconomyTrackingEventData(
            EconomyTrackingConstants.GamePvPEnd, coins, _wallet.GetAmount(WalletConst.CoinID), gameMode, _playerStats.GetGameTypeGamesPlayed(gameMode))));
        return (trophies, coins);
    }
}
