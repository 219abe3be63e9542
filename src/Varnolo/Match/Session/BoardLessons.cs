using System.Diagnostics.CodeAnalysis;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>Lets lessons take place on the board, in the level's own match.</summary>
internal sealed partial class BoardLessons() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ITutorialService TutorialService { get; }
    [Injected] private partial ITutorialUIElementRegistry TutorialUIRegistry { get; }
    [Injected] private partial MatchParameterOperations MatchParameters { get; }

    private bool IsOn => Features.GetFeatureState("inGameTutorial");

    /// <summary>Creates the level's match with the lesson that the player is currently taking. Returns false if they aren't taking one.</summary>
    public bool TryCreateMatch(int level, string playerId, string opponentId, [NotNullWhen(true)] out MatchParameters? match)
    {
        match = null;
        if (!IsOn) return false;
        if (TutorialService.GetTutorialSessionState() is not { HasPendingInGameSteps: true, TutorialKey: { } key }) return false;
        Log.Info($"[BoardGameService] Found pending in-game tutorial steps for key: {key}");
        if (!MatchParameters.TryCreateFromConfigsWithSpecificTutorial(level, playerId, opponentId, key, out match)) return false;
        Log.Info($"[BoardGameService] Hijacking match for in-game tutorial: {key}");
        return true;
    }

    /// <summary>Registers the pits and stores by index, because lessons refer to them that way.</summary>
    public void RegisterSlots(IBoardViewService board)
    {
        if (!IsOn) return;
        TutorialUIRegistry.ClearSlots();
        for (var index = 0; index < BoardStateData.SlotCount; index++)
        {
            if (board.FindSlot(index) is { } slot) TutorialUIRegistry.RegisterSlot($"{index}", slot);
            else Log.Error($"[BoardGameService] SlotAgent at index {index} is null");
        }
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
