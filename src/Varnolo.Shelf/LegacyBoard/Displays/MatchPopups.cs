using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Powerups;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.LegacyBoard.Displays;

// Popups for games on the older board. Each needs its own PopupBook, which its Display method opens.

/// <summary>Asks for confirmation before the program quits.</summary>
internal sealed class QuitGameDisplay : PopupDisplay
{
    public Stagenode Build() => this.Bind(new PopupFrame(Phrases.ExitTitle)
    {
        Body = [new Paragraph(Phrases.ExitText)],
        Second = new SideButton(Phrases.ButtonExit, OnTapQuit),
        Main = new MainButton(Phrases.ExitStay, OnTapBack),
    });

    public void OnTapBack() => Close();

    public void OnTapQuit() => Stage.Quit();
}

/// <summary>Asks for confirmation before the player gives up a game.</summary>
internal sealed partial class ForfeitGameDisplay : PopupDisplay
{
    [Injected] private partial GameModeManager GameModeManager { get; }

    public Stagenode Build() => this.Bind(new PopupFrame(Phrases.ButtonGiveUp)
    {
        Body = [new Paragraph(Phrases.PauseGiveUp)],
        Second = new SideButton(Phrases.PauseQuit, OnTapForfeit),
        Main = new MainButton(Phrases.PausePlayOn, OnTapClose),
    });

    public void OnTapForfeit()
    {
        GameModeManager.CurrentGameMode?.QuitGame();
        Close();
    }

    public void OnTapClose() => Close();
}

/// <summary>Explains the effect of a powerup that is recharging.</summary>
internal sealed class RechargePowerupDisplay : PopupDisplay
{
    public Stagenode Build(BoostKind boost) => this.Bind(new PopupFrame(boost.Title)
    {
        Body = [RuleDemo.RowOf(boost), new Paragraph(boost.Effect)],
        Main = new MainButton(Phrases.ButtonGotIt, Close),
    });
}
