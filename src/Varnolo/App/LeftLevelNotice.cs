using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.App;

/// <summary>Tells a player whose game ended in the middle of a level what that has cost.</summary>
internal sealed partial class LeftLevelNotice : StageletServiceReceiver
{
    [Injected] private partial Lives Lives { get; }

    protected override async void Start()
    {
        await MainScene.StartScreens();
        if (IsDestroyed || !Lives.HasPaidForLeaving) return;
        await Dialog.Ask(true, static close => new(Phrases.LeftLevelTitle)
        {
            Hero = TreasureArt.Heart,
            Body = [new Paragraph(Phrases.LeftLevelText)],
            Main = new MainButton(Phrases.LeftLevelOk, () => close(true)),
        });
    }
}
