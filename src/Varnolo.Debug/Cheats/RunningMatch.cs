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
        if (OlderGame is { } game)
        {
            game.SetWinner(game.Board.Players.First(player => (player == game.Board.GetPlayerControlledPlayer()) == isWon));
            return;
        }
        // Don't end a match that has already been decided. Its board stays open for a while.
        if (GameServices.Find<IBoardGameService>() is { IsMatchRunning: true, VarnoloCoreService.LastGameMatchData: { } match } && !match.IsMatchCompleted())
            GameServices.Find<ISignalService>()!.Emit(new VictorySignal { IsWin = isWon });
        else Log.Warning("[RunningMatch] There is no match to end");
    }
}
