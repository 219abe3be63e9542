using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save.Providers;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Match.Session;

/// <summary>
/// Applies the rewards and costs of online duels on either board: trophies are won
/// or lost, a win earns coins, and a loss costs a life. Each match is settled once.
/// </summary>
public sealed partial class OnlineStakes() : BaseService(autoInitialize: false)
{
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IPlayerStatsDataProvider PlayerStats { get; }
    [Injected] private partial VarnoloTrackingServiceManager Tracking { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial ILeagues? Leagues { get; }

    /// <summary>Reserves the life that leaving the match would cost, and remembers the match. Returns false if the player has no lives.</summary>
    public bool TryReserve(string? matchId)
    {
        SetHeldDuel(matchId ?? "");
        SaveGame.ScheduleSave();
        // Release the life of an earlier match whose result the cloud never announced.
        Lives.ClearReserved();
        if (!Lives.TryReserve(int.MaxValue)) return false;
        Lives.StartMatch();
        return true;
    }

    /// <summary>Releases the reserved life and forgets the match.</summary>
    public void Release()
    {
        SetHeldDuel("");
        Lives.ClearReserved();
        Lives.ClearInfiniteStart();
        SaveGame.ScheduleSave();
    }

    /// <summary>Releases a match that an earlier run of the game left unfinished, and gives back the life that it cost.</summary>
    public void ReleaseLate(string matchId)
    {
        if (CharacterManager.Player.HeldDuelId != matchId) return;
        GiveBackLife();
        Release();
    }

    /// <summary>Called when a match continues on another machine. If it has already cost a life here, returns the life and reserves it instead.</summary>
    public void KeepReserved(string matchId)
    {
        var player = CharacterManager.Player;
        if (player.HeldDuelId != matchId || !player.HeldDuelHasCostLife) return;
        GiveBackLife();
        player.HeldDuelHasCostLife = false;
        Lives.TryReserve(int.MaxValue);
    }

    /// <summary>Returns how many trophies the player would win or lose.</summary>
    public int PredictTrophyChange(bool isWon, int opponentTrophies) =>
        Leagues?.GetTrophyEarnedResult(isWon, CharacterManager.Player.Trophies, opponentTrophies) ?? 0;

    /// <summary>Settles a match for which the cloud hasn't recorded any trophies.</summary>
    public (int Trophies, int Coins) Settle(string? matchId, bool isWon, int opponentTrophies)
    {
        var trophies = PredictOutcome(isWon, opponentTrophies).Trophies;
        return Settle(matchId, isWon, trophies, CharacterManager.Player.Trophies + trophies);
    }

    /// <summary>Provisionally settles a duel as lost, because the cloud didn't respond. It is settled again once the cloud reports the winner.</summary>
    public (int Trophies, int Coins) SettleForNow(string matchId, int opponentTrophies)
    {
        var player = CharacterManager.Player;
        if (player.LastDuelId == matchId) return default;
        var costsLife = !Lives.IsInfinite;
        var trophies = PredictOutcome(isWon: false, opponentTrophies).Trophies;
        Apply(isWon: false, player.Trophies + trophies);
        // Hold the duel, and don't mark it as settled. Otherwise, the final result would be ignored.
        player.HeldDuelId = matchId;
        player.HeldDuelHasCostLife = costsLife;
        return (trophies, 0);
    }

    /// <summary>Returns the trophies and coins for a result, without recording anything. Players can't lose more trophies than they have.</summary>
    public (int Trophies, int Coins) PredictOutcome(bool isWon, int opponentTrophies)
    {
        var before = CharacterManager.Player.Trophies;
        var total = Math.Max(0, before + PredictTrophyChange(isWon, opponentTrophies));
        return (total - before, isWon ? Leagues?.GetCoinRewardForLeague(total) ?? 0 : 0);
    }

    /// <param name="trophies">The change in the player's trophies.</param>
    /// <param name="total">The player's trophies after the match.</param>
    public (int Trophies, int Coins) Settle(string? matchId, bool isWon, int trophies, int total)
    {
        var player = CharacterManager.Player;
        if (matchId != null && player.LastDuelId == matchId) return default;
        player.LastDuelId = matchId ?? "";
        Apply(isWon, total);
        return (trophies, isWon ? PayWin(total) : 0);
    }

    /// <param name="total">The player's trophies after the match.</param>
    /// <returns>The coins that the player has earned.</returns>
    public int PayWin(int total)
    {
        var coins = Leagues?.GetCoinRewardForLeague(total) ?? 0;
        Wallet.AddAmount(WalletConst.CoinID, coins);
        var gameMode = $"{GameType.PvP}";
        Tracking.Track(() => new CoinsEarnEvent(new EconomyTrackingEventData(
            EconomyTrackingConstants.GamePvPEnd, coins, Wallet.GetAmount(WalletConst.CoinID), gameMode, PlayerStats.GetGameTypeGamesPlayed(gameMode))));
        return coins;
    }

    /// <summary>
    /// Settles a match that was still running when the game was closed. Leaving
    /// it has already cost a life, which the player gets back after a win.
    /// </summary>
    public void SettleLate(string matchId, bool isWon, int trophies, int total)
    {
        if (isWon)
        {
            GiveBackLife();
            Settle(matchId, isWon, trophies, total);
            return;
        }
        var player = CharacterManager.Player;
        player.LastDuelId = matchId;
        if (player.HeldDuelId == matchId) SetHeldDuel("");
        player.SetTrophies(total);
        SaveGame.ScheduleSave();
    }

    protected override Task OnInitialize() => CharacterManager.Initialize();

    /// <summary>Sets the player's trophies, takes a life for a loss, and forgets the match.</summary>
    private void Apply(bool isWon, int trophies)
    {
        CharacterManager.Player.SetTrophies(trophies);
        if (!isWon) Lives.TrySpend();
        Release();
    }

    private void SetHeldDuel(string matchId)
    {
        CharacterManager.Player.HeldDuelId = matchId;
        CharacterManager.Player.HeldDuelHasCostLife = false;
    }

    private void GiveBackLife()
    {
        if (CharacterManager.Player.HeldDuelHasCostLife) Lives.GiveBackForLeaving();
    }
}
