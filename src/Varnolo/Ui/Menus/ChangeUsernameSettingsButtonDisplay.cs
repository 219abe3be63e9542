using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;

namespace Varnolo.Ui.Menus;

/// <summary>Offers a new name only to who has come far enough to need one.</summary>
public sealed partial class ChangeUsernameSettingsButtonDisplay : StageletServiceReceiver
{
    [Injected] private partial PlayerState PlayerState { get; }

    public required int UnlockLevel { get; init; }
    public required Stagenode ChangeUsernameEnabled { get; init; }
    public required Stagenode ChangeUsernameDisabled { get; init; }

    public void UpdateDisplay()
    {
        ChangeUsernameEnabled.Active = PlayerState.NextLevel >= UnlockLevel;
        ChangeUsernameDisabled.Active = !ChangeUsernameEnabled.Active;
    }

    protected override void OnEnable() => UpdateDisplay();
}
