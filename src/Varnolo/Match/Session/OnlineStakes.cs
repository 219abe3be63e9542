using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Match.Session;

/// <summary>
/// Applies the rewards and costs of online duels on either board: trophies are won or lost, a win earns coins, and a loss costs a life.
/// <para>
/// When a duel starts, <see cref="HoldDuel"/> reserves a life. Normally, <see cref="Settle"/> spends it after a loss and frees it after a win, and
/// <see cref="Release"/> frees it if the duel doesn't count. But if the player leaves the game, or if the result isn't known in time, the life is spent
/// immediately. The duel then remains the <see cref="PlayerProfile.HeldDuel"/> until <see cref="SettleLate"/> or <see cref="ReleaseAndReturnLife"/> is
/// called, which return the life if the player should have kept it.
/// </para>
/// </summary>
public sealed partial class OnlineStakes() : BaseService(autoInitialize: false)
{
    /// <summary>Stands for the level of a duel. The first levels of the map never cost a life, but every duel does.</summary>
    private const int DuelLevel = int.MaxValue;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IPlayerStatsDataProvider PlayerStats { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial ILeagues? Leagues { get; }

    private PlayerProfile Player => CharacterManager.Player;

    /// <summary>Returns how a result would change the player's trophies. Players can't lose more trophies than they have.</summary>
    public (int Change, int Total) PredictTrophies(bool isWon, int opponentTrophies)
    {
        var change = Leagues?.GetTrophyEarnedResult(isWon, Player.Trophies, opponentTrophies) ?? 0;
        var total = Math.Max(0, Player.Trophies + change);
        return (total - Player.Trophies, total);
    }

    /// <summary>Returns the change in trophies and the coins for a result, without recording anything.</summary>
    /// <param name="countsForTrophies">Whether this result changes the player's trophies. The coins depend on their number after the duel.</param>
    public (int Trophies, int Coins) PredictOutcome(bool isWon, int opponentTrophies, bool countsForTrophies = true)
    {
        var (change, total) = countsForTrophies ? PredictTrophies(isWon, opponentTrophies) : (0, Player.Trophies);
        return (change, isWon ? GetCoins(total) : 0);
    }

    /// <summary>Holds the duel until it's settled, and reserves the life that leaving it would cost.</summary>
    /// <param name="meetsPerson">Whether the opponent is a person, not a bot.</param>
    /// <returns>Whether the player had a life to reserve.</returns>
    public bool HoldDuel(string matchId, bool meetsPerson)
    {
        Player.HeldDuel = new(matchId, meetsPerson);
        SaveGame.ScheduleSave();
        // Release the life of an earlier match whose result the cloud never announced.
        Lives.ClearReserved();
        if (!Lives.TryReserve(DuelLevel)) return false;
        Lives.StartMatch();
        return true;
    }

    /// <summary>Ends a duel that doesn't count. The player keeps the reserved life.</summary>
    public void Release() => EndDuel();

    /// <summary>Settles a duel that has just ended. Does nothing if it's already settled.</summary>
    /// <returns>The change in the player's trophies, and the coins that they have earned.</returns>
    public (int Trophies, int Coins) Settle(string matchId, bool isWon, (int Change, int Total) trophies)
    {
        if (Player.IsSettledDuel(matchId)) return (Trophies: 0, Coins: 0);
        Player.LastDuelId = matchId;
        Player.SetTrophies(trophies.Total);
        // A lost duel costs the reserved life.
        if (!isWon) Lives.TrySpend();
        EndDuel();
        return (trophies.Change, isWon ? PayCoins(trophies.Total) : 0);
    }

    /// <summary>Provisionally counts a duel against a person as lost, because the cloud hasn't responded. The result is settled late.</summary>
    /// <returns>The change in the player's trophies.</returns>
    public int LoseForNow(string matchId, int opponentTrophies)
    {
        if (Player.IsSettledDuel(matchId)) return 0;
        var (change, total) = PredictTrophies(isWon: false, opponentTrophies);
        var costsLife = !Lives.IsInfinite;
        Player.SetTrophies(total);
        Lives.TrySpend();
        EndLifeReservation();
        // Keep holding the duel, because its result still has to be settled.
        Player.HeldDuel = new HeldDuel(matchId, MeetsPerson: true, HasCostLife: costsLife);
        SaveGame.ScheduleSave();
        return change;
    }

    /// <summary>Settles the held duel after it has already cost a life, which the player gets back if they have won.</summary>
    /// <param name="total">The player's trophies after the duel.</param>
    public void SettleLate(string matchId, bool isWon, int total)
    {
        if (Player.IsSettledDuel(matchId)) return;
        Player.LastDuelId = matchId;
        Player.SetTrophies(total);
        // Only a winner gets back the life that the duel has already cost.
        if (isWon)
        {
            ReleaseAndReturnLife(matchId);
            PayCoins(total);
        }
        else if (Player.IsHeldDuel(matchId)) Player.HeldDuel = null;
        SaveGame.ScheduleSave();
    }

    /// <summary>Ends a held duel that doesn't cost a life. If it has already cost one, returns it. Does nothing if another duel is held.</summary>
    public void ReleaseAndReturnLife(string matchId)
    {
        if (Player.HeldDuel is not { } duel || duel.MatchId != matchId) return;
        if (duel.HasCostLife) Lives.ReturnLife();
        EndDuel();
    }

    /// <summary>Called when the held duel continues on another machine. If it has already cost a life here, returns the life and reserves it instead.</summary>
    public void KeepReserved(string matchId)
    {
        if (Player.HeldDuel is not { HasCostLife: true } duel || duel.MatchId != matchId) return;
        Lives.ReturnLife();
        Player.HeldDuel = duel with { HasCostLife = false };
        Lives.TryReserve(DuelLevel);
    }

    /// <summary>Pays the coins for a won duel.</summary>
    /// <param name="total">The player's trophies after the duel, which determine the amount.</param>
    public int PayCoins(int total)
    {
        var coins = GetCoins(total);
        Wallet.AddAmount(WalletConst.CoinID, coins);
        var gameMode = $"{GameType.PvP}";
        Tracking.Track(() => new CoinsEarnEvent(new EconomyTrackingEventData(
            EconomyTrackingConstants.GamePvPEnd, coins, Wallet.GetAmount(WalletConst.CoinID), gameMode, PlayerStats.GetGameTypeGamesPlayed(gameMode))));
        return coins;
    }

    protected override Task OnInitialize() => CharacterManager.Initialize();

    /// <summary>Stops holding the duel. If its reserved life hasn't been spent by now, the player keeps it.</summary>
    private void EndDuel()
    {
        Player.HeldDuel = null;
        EndLifeReservation();
        SaveGame.ScheduleSave();
    }

    private void EndLifeReservation()
    {
        Lives.ClearReserved();
        Lives.ClearInfiniteStart();
    }

    private int GetCoins(int trophies) => Leagues?.GetCoinRewardForLeague(trophies) ?? 0;
}
