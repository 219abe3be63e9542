using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Menus;

/// <summary>Offers a new name only to who has come far enough to need one.</summary>
public sealed partial class ChangeUsernameSettingsButtonDisplay : StageletServiceReceiver
{
    [Injected] private partial SaveGameManager SaveGameManager { get; }

    public required int UnlockLevel { get; init; }
    public required Stagenode ChangeUsernameEnabled { get; init; }
    public required Stagenode ChangeUsernameDisabled { get; init; }

    public void UpdateDisplay()
    {
        ChangeUsernameEnabled.Active = SaveGameManager.NextLevel >= UnlockLevel;
        ChangeUsernameDisabled.Active = !ChangeUsernameEnabled.Active;
    }

    protected override void OnEnable() => UpdateDisplay();
}
