using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>
/// Keeps the player's last moves in the save until the cloud has received them. If they have won a duel, they are the only record of that win, so they are kept
/// even if the player switches to another cloud.
/// </summary>
internal sealed class SavedMoves(CharacterManager characters, ISaveGame saveGame, TimeProvider clock)
{
    /// <summary>How long clouds remember the result of a duel.</summary>
    private static readonly TimeSpan ResultLifetime = TimeSpan.FromDays(28);

    /// <summary>The match whose moves have already been sent. They aren't sent again.</summary>
    private string? _sentMatchId;

    /// <summary>The moves, if they have won a duel and its cloud has yet to confirm that. Otherwise null.</summary>
    public UnsentMoves? UnconfirmedWin => Player.UnsentMoves is { HaveWonDuel: true } moves ? moves : null;

    /// <summary>Whether a duel that the player has won can still be confirmed by its cloud.</summary>
    public bool HasPendingWin => UnconfirmedWin is { } win && CanStillBeConfirmed(win);

    private PlayerProfile Player => characters.Player;

    /// <summary>Whether the player has switched to another cloud since the win. Only the duel's own cloud can confirm it.</summary>
    public static bool IsElsewhere(UnsentMoves win) => win.Cloud != OnlineOptions.Current.Cloud;

    public bool AreFrom(string matchId) => Player.UnsentMoves?.MatchId == matchId;

    /// <summary>Saves the last moves of a match in place of those of an earlier match.</summary>
    /// <param name="haveWonDuel">Whether the player has won with these moves, and trophies are at stake.</param>
    public void Save(UnsentMoves moves, bool haveWonDuel)
    {
        // Don't lose an earlier win, unless the player has won again.
        if (HasPendingWin && !haveWonDuel) return;
        Player.UnsentMoves = moves with
        {
            Cloud = haveWonDuel ? OnlineOptions.Current.Cloud : UnsentMoves.NoVictory,
            SavedAt = clock.GetUtcNow().UtcDateTime,
        };
        saveGame.ScheduleSave();
    }

    /// <summary>Sends the moves if they are from this match.</summary>
    public async Task Send(string matchId, PlayerMatches matches)
    {
        if (Player.UnsentMoves is not { } moves || moves.MatchId != matchId || matchId == _sentMatchId) return;
        await matches.Send(moves);
        _sentMatchId = matchId;
    }

    /// <summary>Deletes the moves if they are from this match. Called when its result is known.</summary>
    public void Forget(string matchId)
    {
        if (AreFrom(matchId)) Player.UnsentMoves = null;
    }

    /// <summary>Whether the duel's cloud still has its result. A date far in the future comes from a wrong clock, and counts as old.</summary>
    public bool CanStillBeConfirmed(UnsentMoves win)
    {
        var timeSince = clock.GetUtcNow().UtcDateTime - win.SavedAt;
        return timeSince.Duration() < ResultLifetime;
    }
}
