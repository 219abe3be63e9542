using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session;

/// <summary>A lesson that is under way.</summary>
public interface ITutorialSession
{
    /// <summary>The rule that it teaches.</summary>
    string TutorialKey { get; }

    /// <summary>A part of it is yet to be played on the board.</summary>
    bool HasPendingInGameSteps { get; }
}

/// <summary>The lessons, as far as levels make way for them.</summary>
public interface ITutorialService : IService
{
    /// <summary>Null while no lesson runs.</summary>
    ITutorialSession? GetTutorialSessionState();

    /// <summary>Begins the lesson of a level, if there is one; it starts the game when it is done.</summary>
    /// <returns>False when the caller has to start the game.</returns>
    bool CheckForTutorialStepOnLevel(int level, Action startGame);

    /// <summary>Shows the player what the rules are.</summary>
    void GetHowToPlayData();
}

/// <summary>Where lessons find the pits that they point at.</summary>
public interface ITutorialUIElementRegistry : IService
{
    void ClearSlots();
    void RegisterSlot(string key, Stagenode slot);
    void RegisterBoost(string boostId, Stagenode button);
}

/// <summary>Stands in while there are no lessons.</summary>
internal sealed partial class NoTutorials() : BaseService(autoInitialize: false), ITutorialService
{
    [Injected] private partial UIService UIService { get; }

    public ITutorialSession? GetTutorialSessionState() => null;

    public bool CheckForTutorialStepOnLevel(int level, Action startGame) => false;

    public void GetHowToPlayData() => UIService.ShowPopup(PopupMenu.HowToPlay);

    protected override Task OnInitialize() => Task.CompletedTask;
}
