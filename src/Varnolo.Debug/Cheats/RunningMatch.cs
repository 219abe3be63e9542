using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;

namespace Varnolo.Debug.Cheats;

/// <summary>Ends the current match as if it had been played to the end.</summary>
internal static class RunningMatch
{
    public static bool IsOnOlderBoard => OlderGame != null;

    private static GameMode? OlderGame => GameServices.Find<GameModeManager>()?.CurrentGameMode is { InGame: true } game ? game : null;

    public static void End(bool isWon)
    {
        var olderGame = OlderGame;
        if (olderGame != null)
        {
            var user = olderGame.Board.GetPlayerControlledPlayer();
            var winner = olderGame.Board.Players.First(player => isWon ? player == user : player != user);
            olderGame.SetWinner(winner);
        }
        else if (IsPlayingOnNewerBoard()) GameServices.Find<ISignalService>()!.Emit(new VictorySignal { IsWin = isWon });
        else Log.Warning("[RunningMatch] There is no match to end");
    }

    /// <summary>Returns false for a match that has already been decided, although its board stays open for a while.</summary>
    private static bool IsPlayingOnNewerBoard()
    {
        var game = GameServices.Find<IBoardGameService>();
        if (game == null || !game.IsMatchRunning) return false;
        var match = game.VarnoloCoreService?.LastGameMatchData;
        return match != null && !match.IsMatchCompleted();
    }
}
