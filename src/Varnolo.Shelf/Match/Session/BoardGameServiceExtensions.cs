using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>A member of <see cref="IBoardGameService"/> that the game doesn't use.</summary>
public static class BoardGameServiceExtensions
{
    /// <summary>Completes when there is a board that can play matches.</summary>
    public static async Task WaitForVarnoloCoreService(this IBoardGameService boardGame)
    {
        while (boardGame.VarnoloCoreService == null) await Task.Yield();
    }
}
