using System.Diagnostics.CodeAnalysis;
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Match.Session;

/// <summary>A lesson that is under way.</summary>
public interface ITutorialSession
{
    /// <summary>The rule, boost or perk that it teaches.</summary>
    string? TutorialKey { get; }

    /// <summary>A part of it is yet to be played on the board.</summary>
    bool HasPendingInGameSteps { get; }
}

/// <summary>The lessons, as far as levels make way for them.</summary>
public interface ITutorialService : IService
{
    /// <summary>True once a level has begun in which newcomers still meet the rules: from then on lessons start the next game.</summary>
    bool OverrideOnboarding { get; set; }

    /// <summary>Null while no lesson runs.</summary>
    ITutorialSession? GetTutorialSessionState();

    /// <summary>Begins the lesson of a level, if there is one; it starts the game when it is done.</summary>
    /// <returns>False when the caller has to start the game.</returns>
    bool CheckForTutorialStepOnLevel(int level, Action startGame);

    /// <summary>Starts the next game for whoever had to leave that to the lessons.</summary>
    void NotifyResumeOnboarding(Action? resumeOnboarding);

    /// <summary>Shows the player what the rules are.</summary>
    void GetHowToPlayData();
}

/// <summary>Where lessons find what they point at: pits and stores by their number, boosts by their id.</summary>
public interface ITutorialUIElementRegistry : IService
{
    /// <summary>What is registered under the same key gives way.</summary>
    void RegisterSlot(string key, Stagenode slot);
    void RegisterBoost(string boostId, Stagenode button);

    /// <summary>False when there is none. Throws when it has gone without a word.</summary>
    bool TryGetElement(string key, [NotNullWhen(true)] out Stagenode? element);

    /// <summary>Throws when there is none.</summary>
    Stagenode GetElement(string key);
    void ClearAll();
    void ClearSlots();
    void ClearBoosts();
    bool IsElementRegistered(string key);
}
