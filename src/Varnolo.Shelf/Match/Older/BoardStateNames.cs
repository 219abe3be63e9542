using Varnolo.Match.Older.Sync;

namespace Varnolo.Match.Older;

/// <summary>A second name for a property of boards.</summary>
public static class BoardStateNames
{
    extension(IBoardState board)
    {
        /// <summary>The same as <see cref="IBoardState.ActivePlayerId"/>, but misspelt, as in the boards that are sent between machines.</summary>
        public string? ActivePlayedId => board.ActivePlayerId;
    }
}
