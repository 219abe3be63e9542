using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>A lesson in progress.</summary>
public interface ITutorialSession
{
    /// <summary>The key of the rule, boost or perk that the lesson teaches.</summary>
    string? TutorialKey { get; }

    /// <summary>Whether a part of the lesson still has to be played on the board.</summary>
    bool HasPendingInGameSteps { get; }
}

/// <summary>Gives the code that starts levels access to the lessons.</summary>
public interface ITutorialService : IService
{
    /// <summary>Set when the player starts one of the first levels, and never reset. The game itself doesn't read it.</summary>
    bool OverrideOnboarding { get; set; }

    /// <summary>Returns the current lesson, or null if there is none.</summary>
    ITutorialSession? GetTutorialSessionState();

    /// <summary>Starts the lesson of a level, if there is one. The lesson starts the game when it is done.</summary>
    /// <returns>False if the caller has to start the game.</returns>
    bool TryStartLesson(int level, Action startGame);

    /// <summary>Opens the slides that explain all rules.</summary>
    void ShowHowToPlay();
}

/// <summary>Provides the elements that lessons point at: pits and stores by index, boosts by ID.</summary>
public interface ITutorialUIElementRegistry : IService
{
    /// <summary>Registers a pit or store, replacing any element with the same key.</summary>
    void RegisterSlot(string key, Stagenode slot);
    void RegisterBoost(string boostId, Stagenode button);

    /// <summary>Finds an element. Throws if it was destroyed without being removed from the registry.</summary>
    bool TryGetElement(string key, [NotNullWhen(true)] out Stagenode? element);

    /// <summary>Returns an element. Throws if there is none with this key.</summary>
    Stagenode GetElement(string key);
    void ClearAll();
    void ClearSlots();
    void ClearBoosts();
    bool IsElementRegistered(string key);
}
