using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;

namespace Varnolo.Ui.Popups;

/// <summary>Makes the button on its node show how to play the game.</summary>
internal sealed partial class HowToPlayButton : StageletServiceReceiver
{
    [Injected] private partial GameEvent GameEvent { get; }

    protected override void Start() => Node.Get<Button>()!.Clicked += () => GameEvent.ShowHowToPlay();
}
