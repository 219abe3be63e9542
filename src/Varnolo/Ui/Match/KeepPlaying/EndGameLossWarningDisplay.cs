namespace Varnolo.Ui.Match.KeepPlaying;

/// <summary>Warns players about what they would lose by giving up: a close match, or one of their last lives.</summary>
internal static class EndGameLossWarningDisplay
{
    private const int CloseMatchThreshold = 5, LowLivesThreshold = 2;

    /// <summary>Returns the warning, or null if there is nothing to warn about.</summary>
    /// <param name="lives">The number of lives left after this one, or null if giving up costs none.</param>
    public static CombinedText? Describe(int playerStore, int opponentStore, int? lives)
    {
        if (Math.Abs(playerStore - opponentStore) <= CloseMatchThreshold) return Phrases.KeepPlayingClose;
        if (lives == 0) return Phrases.KeepPlayingLastLife;
        return lives < LowLivesThreshold ? Phrases.KeepPlayingFewLives(lives.Value) : null;
    }
}
