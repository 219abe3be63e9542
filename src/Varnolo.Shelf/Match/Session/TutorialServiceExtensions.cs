namespace Varnolo.Match.Session;

/// <summary>Other names for members of <see cref="ITutorialService"/>, and a member that the game doesn't need.</summary>
public static class TutorialServiceExtensions
{
    public static bool CheckForTutorialStepOnLevel(this ITutorialService tutorials, int level, Action startGame) => tutorials.TryStartLesson(level, startGame);

    /// <summary>Opens the slides that explain all rules. (Despite its name, this returns no data.)</summary>
    public static void GetHowToPlayData(this ITutorialService tutorials) => tutorials.ShowHowToPlay();

    /// <summary>Runs the action, which starts the next game. Lessons don't delay it: they are part of the level.</summary>
    public static void NotifyResumeOnboarding(this ITutorialService _, Action? resumeOnboarding) => resumeOnboarding?.Invoke();
}
