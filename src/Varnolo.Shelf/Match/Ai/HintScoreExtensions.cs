namespace Varnolo.Match.Ai;

/// <summary>A second name for the search of <see cref="HintScore"/>.</summary>
public static class HintScoreExtensions
{
    extension(HintScore)
    {
        /// <summary>Returns the best pit, not its score.</summary>
        public static int ScoreMoves(HintTableState state, int level) => state.FindBestPit(level);
    }
}
