using Varnolo.Core.Services;
using Varnolo.Save;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Tells the player at the start when the last save could not be used as it was.</summary>
public sealed class SaveNotice : StageletServiceReceiver
{
    private IGameStateService _saves = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _saves);

    protected override void Start()
    {
        var text = _saves.Outcome switch
        {
            LoadOutcome.RestoredFromBackup => "Your last save was damaged. You go on from the one before it.",
            LoadOutcome.Damaged => "Your saved game can't be read. It is kept, and a new one begins.",
            _ => null,
        };
        if (text != null) Notice.Show(Node, text);
    }
}
