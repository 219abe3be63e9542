namespace Varnolo.Tutorial;

/// <summary>The slides that are currently shown.</summary>
public sealed class CurrentTutorialStep
{
    public List<TutorialSlide> Slides { get; } = [];

    public void ClearContent() => Slides.Clear();
}

/// <param name="BoardKey">The name of the demonstration on the slide's small board.</param>
/// <param name="OpensAtLevel">The level that unlocks the slide, or null if it's already unlocked.</param>
public sealed record TutorialSlide(string? BoardKey, CombinedText? Header, CombinedText? Body, int? OpensAtLevel = null);

/// <summary>The text about what's new in a level.</summary>
public sealed record LevelGoal(CombinedText Header, CombinedText? BodyText, int Level = 0);
