using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Debug.Cheats;

/// <summary>Ends the match on the board, with all that follows a real end.</summary>
internal static class RunningMatch
{
    public static void End(bool isWon)
    {
        if (GameServices.Find<IBoardGameService>() is { IsMatchRunning: true }) GameServices.Find<ISignalService>()!.Emit(new VictorySignal { IsWin = isWon });
        else Log.Warning("[RunningMatch] There is no match to end");
    }
}
