using Varnolo.Match.Engine;

namespace Varnolo.Tracking.Game;

internal static class MatchDataAnalyzerExtensions
{
    extension(MatchDataAnalyzer analyzer)
    {
        /// <summary>Another name of <see cref="MatchDataAnalyzer.GetLatestBoardState"/>, for matches that are over.</summary>
        public BoardStateData? GetFinalBoardState() => analyzer.GetLatestBoardState();
    }
}
