using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;

namespace Varnolo.Ui.Popups;

/// <summary>Opens the rules of the game when the button on its node is pressed.</summary>
internal sealed partial class HowToPlayButton : StageletServiceReceiver
{
    [Injected] private partial GameEvent GameEvent { get; }

    protected override void Start() => Node.Get<Button>()!.Clicked += () => GameEvent.ShowHowToPlay();
}
