using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Menus;

/// <summary>The button for changing the player's name. Until it is unlocked, a label shows the required level instead.</summary>
public sealed partial class ChangeUsernameSettingsButtonDisplay : StageletServiceReceiver
{
    [Injected] private partial INextLevelProvider? Progress { get; }

    public required int UnlockLevel { get; init; }
    public required Stagenode ChangeUsernameEnabled { get; init; }
    public required Stagenode ChangeUsernameDisabled { get; init; }

    public void UpdateDisplay()
    {
        ChangeUsernameEnabled.Active = Progress?.NextLevel >= UnlockLevel;
        ChangeUsernameDisabled.Active = !ChangeUsernameEnabled.Active;
    }

    protected override void OnEnable() => UpdateDisplay();
}
