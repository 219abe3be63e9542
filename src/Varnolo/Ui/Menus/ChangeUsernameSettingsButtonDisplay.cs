using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;

namespace Varnolo.Ui.Menus;

/// <summary>Offers a new name only to who has come far enough to need one.</summary>
public sealed class ChangeUsernameSettingsButtonDisplay : StageletServiceReceiver
{
    private SaveGameManager _saveGameManager = null!;

    public required int UnlockLevel { get; init; }
    public required Stagenode ChangeUsernameEnabled { get; init; }
    public required Stagenode ChangeUsernameDisabled { get; init; }

    public void UpdateDisplay()
    {
        ChangeUsernameEnabled.Active = _saveGameManager.NextLevel >= UnlockLevel;
        ChangeUsernameDisabled.Active = !ChangeUsernameEnabled.Active;
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _saveGameManager);

    protected override void OnEnable() => UpdateDisplay();
}
