using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Flow;

namespace Varnolo.Ui.Popups;

/// <summary>Has the button on its node show how the game is played.</summary>
internal sealed partial class HowToPlayButton : StageletServiceReceiver
{
    [Injected] private partial GameEvent GameEvent { get; }

    protected override void Start() => Node.Get<Button>()!.Clicked += () => GameEvent.ShowHowToPlay();
}
