using Stagix;
using Varnolo.App;
using Varnolo.Core.Services;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Events;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Match;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Saves;
using Varnolo.Debug.Tools;

namespace Varnolo.Debug;

/// <summary>All that testers have and players don't: the overlay with its screens, and cheats.</summary>
public sealed class TesterTools : ITesterTools
{
    private CheatCall[] _cheats = [];

    /// <summary>Takes an option of the command line. Answers what is wrong with it, or null.</summary>
    public string? TakeOption(string name, string value)
    {
        if (name != "--cheat") return $"There is no option {name}";
        return CheatBook.TryRead(value, out _cheats, out var problem) ? null : problem;
    }

    public void RegisterGlobal(IServiceRegistry services) => services.RegisterService(new RemoteConfigChecker());

    public void RegisterMain(IServiceRegistry services) => services.RegisterService(new InitialisationExceptionsLogger());

    public Stagenode BuildOverlay() => new("Tester") { new DebugScreenInitializer { DebugScreenManagerStagemold = new(BuildScreens) } };

    public async Task PrepareGame()
    {
        // A start that begins anew keeps what the first one has brought.
        var cheats = _cheats;
        _cheats = [];
        await CheatBook.Run(cheats);
    }

    internal static Stagenode BuildScreens()
    {
        var manager = new DebugScreenManager();
        var overlay = new Stagenode("Overlay")
        {
            new Logger(), new GuiHost(), manager, new DebugScreenManagerActivator { Manager = manager },
            new DebugScreenLogger(), new DebugScreenCheat(), new DebugPopupViewController(), new DebugScreenNoAds(), new DebugScreenNativeShare(),
            new DebugScreenMatch(), new DebugScreenMatchController(), new DebugScreenStarScoring(), new DebugMatchParametersController(), new MoveSimulatorUI(),
            new DebugScreenSave(), new DebugScreenSaveSystem(),
            new DebugScreenScheduledLiveEvents(), new DebugScreenLiveEventVariants(), new DebugScreenStarTournament(), new DebugScreenStreakFusion(),
            new DebugScreenSystemReport(), new DebugScreenPower(), new DebugScreenCmd(), new DebugScreenDisplay(), new AudioDebugScreen(),
            new DebugScreenNetworkInfo(), new DebugScreenPing(), new DebugScreenSystemTimer(), new DebugScreenPlayerLogViewer(), new DebugScreenResources(),
        };
        overlay.Order = int.MaxValue;
        return overlay;
    }
}
