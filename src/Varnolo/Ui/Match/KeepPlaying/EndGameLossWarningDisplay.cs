using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>Says what the player is about to give away: a close match, or one of the last lives.</summary>
public static class EndGameLossWarningDisplay
{
    private const int CloseMatchThreshold = 5, LowLivesThreshold = 2;

    /// <summary>Empty when there is nothing to warn of.</summary>
    /// <param name="lives">Those that are left after this one.</param>
    public static string Describe(int playerStore, int opponentStore, int lives) => (Math.Abs(playerStore - opponentStore), lives) switch
    {
        ( <= CloseMatchThreshold, _) => "So close!",
        (_, 0) => "This was your last life.",
        (_, < LowLivesThreshold) => $"You have only {Numbers.Write(lives)} {(lives > 1 ? "lives" : "life")} left.",
        _ => "",
    };
}
