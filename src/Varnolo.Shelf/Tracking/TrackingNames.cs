using Varnolo.Match.Engine;
using Varnolo.Tracking.Game;

namespace Varnolo.Tracking;

/// <summary>Other names of members that the game calls differently.</summary>
internal static class TrackingNames
{
    extension(TrackingData data)
    {
        public void IncrementBoosterUsed(ITrackingManager tracking) => data.ReportFirstBoost(tracking);

        public void SetUsedBoosterFirstSession(ITrackingManager tracking) => data.ReportFirstBoostOfFirstDay(tracking);
    }

    extension(MatchDataAnalyzer analyzer)
    {
        public BoardStateData? GetFinalBoardState() => analyzer.GetLatestBoardState();
    }
}
