using Varnolo.Match.Engine;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>Lets <see cref="KeepPlayingService"/> be used like a listener to moves. <see cref="MatchLastChance"/> does the work.</summary>
internal static class KeepPlayingServiceExtensions
{
    extension(KeepPlayingService service)
    {
        public string MoveListenerType => service.MatchLastChance.MoveListenerType;

        public bool IsBusy => service.MatchLastChance.IsBusy;

        public void OnMove(ProcessedMove processedMove) => service.MatchLastChance.OnMove(processedMove);
    }
}
