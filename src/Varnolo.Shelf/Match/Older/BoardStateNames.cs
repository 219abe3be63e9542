using Varnolo.Match.Older.Sync;

namespace Varnolo.Match.Older;

public static class BoardStateNames
{
    extension(IBoardState board)
    {
        /// <summary>The same as <see cref="IBoardState.ActivePlayerId"/>, with the spelling mistake that boards sent between machines contain.</summary>
        public string? ActivePlayedId => board.ActivePlayerId;
    }
}
