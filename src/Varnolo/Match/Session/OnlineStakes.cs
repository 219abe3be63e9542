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
/// What an online duel wins and costs, on whichever board: trophies either way, coins for a win, a life for a loss. Each
/// match is settled once.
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

    /// <summary>Sets aside what leaving the match would cost: trophies, and a life. False when there is no life.</summary>
    public bool TryReserve(string? matchId)
    {
        Hold(matchId ?? "");
        SaveGame.ScheduleSave();
        // One that the cloud does not tell the end of may still hold one.
        Lives.ClearReserved();
        if (!Lives.TryReserve(int.MaxValue)) return false;
        Lives.StartMatch();
        return true;
    }

    /// <summary>Nothing was played after all.</summary>
    public void Release()
    {
        Hold("");
        Lives.ClearReserved();
        Lives.ClearInfiniteStart();
        SaveGame.ScheduleSave();
    }

    /// <summary>The same for a match that an earlier run of the game has left, which has cost its life already.</summary>
    public void ReleaseLate(string matchId)
    {
        if (CharacterManager.Player.HeldDuelId != matchId) return;
        GiveBackLife();
        Release();
    }

    /// <summary>The match goes on at another machine, so its life is set aside there and not lost yet.</summary>
    public void KeepReserved(string matchId)
    {
        var player = CharacterManager.Player;
        if (player.HeldDuelId != matchId || !player.HeldDuelHasCostLife) return;
        GiveBackLife();
        player.HeldDuelHasCostLife = false;
        Lives.TryReserve(int.MaxValue);
    }

    /// <summary>By how much the trophies would change.</summary>
    public int Foresee(bool isWon, int opponentTrophies) => Leagues?.GetTrophyEarnedResult(isWon, CharacterManager.Player.Trophies, opponentTrophies) ?? 0;

    /// <summary>Settles a match whose trophies nobody else has booked.</summary>
    public (int Trophies, int Coins) Settle(string? matchId, bool isWon, int opponentTrophies)
    {
        var trophies = ForeseeOutcome(isWon, opponentTrophies).Trophies;
        return Settle(matchId, isWon, trophies, CharacterManager.Player.Trophies + trophies);
    }

    /// <summary>The same for a duel that was given up while the cloud was silent. It is held until that tells who has won it.</summary>
    public (int Trophies, int Coins) SettleForNow(string matchId, int opponentTrophies)
    {
        var player = CharacterManager.Player;
        var (last, costsLife) = (player.LastDuelId, !Lives.IsInfinite);
        var outcome = Settle(matchId, isWon: false, opponentTrophies);
        (player.LastDuelId, player.HeldDuelId, player.HeldDuelHasCostLife) = (last, matchId, costsLife);
        return outcome;
    }

    /// <summary>The same before anything is written down. Nobody loses more trophies than there are.</summary>
    public (int Trophies, int Coins) ForeseeOutcome(bool isWon, int opponentTrophies)
    {
        var before = CharacterManager.Player.Trophies;
        var total = Math.Max(0, before + Foresee(isWon, opponentTrophies));
        return (total - before, isWon ? Leagues?.GetCoinRewardForLeague(total) ?? 0 : 0);
    }

    /// <param name="trophies">By how much the trophies have changed.</param>
    /// <param name="total">How many there are since.</param>
    public (int Trophies, int Coins) Settle(string? matchId, bool isWon, int trophies, int total)
    {
        var player = CharacterManager.Player;
        if (matchId != null && player.LastDuelId == matchId) return default;
        player.LastDuelId = matchId ?? "";
        player.SetTrophies(total);
        if (!isWon) Lives.TrySpend();
        Release();
        return (trophies, isWon ? PayWin(total) : 0);
    }

    /// <param name="total">How many trophies there are since.</param>
    /// <returns>What it has brought.</returns>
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
    /// Settles a match that an earlier run of the game did not see end. Leaving has cost its life already, and who has
    /// won gets it back.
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
        if (player.HeldDuelId == matchId) Hold("");
        player.SetTrophies(total);
        SaveGame.ScheduleSave();
    }

    protected override Task OnInitialize() => CharacterManager.Initialize();

    private void Hold(string matchId)
    {
        CharacterManager.Player.HeldDuelId = matchId;
        CharacterManager.Player.HeldDuelHasCostLife = false;
    }

    private void GiveBackLife()
    {
        if (CharacterManager.Player.HeldDuelHasCostLife) Lives.GiveBackForLeaving();
    }
}
