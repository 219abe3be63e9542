namespace Varnolo.Tutorial;

/// <summary>The slides that a deck on screen has.</summary>
public sealed class CurrentTutorialStep
{
    public List<TutorialSlide> Slides { get; } = [];

    public void ClearContent() => Slides.Clear();
}

/// <param name="BoardKey">Names the small board that plays on it.</param>
/// <param name="OpensAtLevel">Set when the player has yet to get there.</param>
public sealed record TutorialSlide(string? BoardKey, CombinedText? Header, CombinedText? Body, int? OpensAtLevel = null);

/// <summary>What is new in a level.</summary>
public sealed record LevelGoal(CombinedText Header, CombinedText? BodyText, int Level = 0);
