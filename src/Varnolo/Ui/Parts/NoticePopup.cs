using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>Tells the player something in a line or two.</summary>
public sealed partial class NoticePopup : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }

    private GameMenu _menu;

    public NoticePopup(PopupMenu viewType, CombinedText headline, CombinedText text, Sprite? hero = null, params Stagenode[] below)
    {
        ViewType = viewType;
        WayOut = ClosePopup;
        Content = new PopupFrame(headline) { Hero = hero, Body = [new Paragraph(text), .. below], Main = new MainButton(Phrases.ButtonOk, ClosePopup) };
    }

    public PopupMenu ViewType { get; }

    /// <summary>The menu that follows, told the one over which the notice appeared.</summary>
    public Func<GameMenu, GameMenu>? LeadsTo { get; init; }

    /// <summary>The menu is an offer, which Escape declines.</summary>
    public bool IsOffer { get; init; }

    public override bool GoBack()
    {
        if (!IsOffer) return base.GoBack();
        UIService.GoBackPopup();
        return true;
    }

    protected override void EnableView()
    {
        base.EnableView();
        _menu = UIService.CurrentMenu;
    }

    private void ClosePopup()
    {
        UIService.GoBackPopup();
        if (LeadsTo != null) UIService.GoToMenu(LeadsTo(_menu));
    }
}
