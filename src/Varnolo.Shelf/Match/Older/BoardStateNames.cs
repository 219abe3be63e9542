using Varnolo.Match.Older.Sync;

namespace Varnolo.Match.Older;

public static class BoardStateNames
{
    extension(IBoardState board)
    {
        /// <summary>The player whose turn it is, under the name that the hashed text uses.</summary>
        public string? ActivePlayedId => board.ActivePlayerId;
    }
}
