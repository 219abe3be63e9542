namespace Varnolo.Ui.Match.Stars;

/// <summary>Other names for members of <see cref="StarProgressionController"/>, and control over the delay at the end of a round.</summary>
public static class StarProgressionControllerExtensions
{
    extension(StarProgressionController bar)
    {
        public void ForceUpdateStarProgress() => bar.CountPoints();

        public void StartSequentialAnimation(int targetPoints) => bar.FillTo(targetPoints);

        public void UpdateController() => bar.Advance();

        /// <summary>How long the end of the round still has to wait, in seconds.</summary>
        public float GetRemainingCompletionTime() => (float)Math.Max(0, bar.EarliestRoundEnd - bar.Stage.Clock.Time);

        public void ForceCompleteTimer() => bar.EarliestRoundEnd = 0;
    }
}
