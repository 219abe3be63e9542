using Stagix;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>A popup with a short message for the player.</summary>
public sealed partial class NoticePopup : View, IView<PopupMenu>
{
    [Injected] private partial UIService UIService { get; }

    private GameMenu _menuBehind;

    /// <param name="isOffer">Whether the popup offers to open another menu. The player can decline with the close button or Escape.</param>
    public NoticePopup(PopupMenu viewType, CombinedText headline, CombinedText text, Sprite? hero = null, bool isOffer = false, params Stagenode[] below)
    {
        ViewType = viewType;
        OnDismiss = isOffer ? Decline : Accept;
        Content = new PopupFrame(headline)
        {
            Hero = hero,
            Lead = [new Paragraph(text)],
            Body = below,
            IsBodyApart = true,
            Main = new MainButton(isOffer ? Phrases.ButtonPlay : Phrases.ButtonOk, Accept),
            Close = isOffer ? Decline : null,
        };
    }

    public PopupMenu ViewType { get; }

    /// <summary>Returns the menu to open next, given the menu behind the notice.</summary>
    public Func<GameMenu, GameMenu>? LeadsTo { get; init; }

    protected override void EnableView()
    {
        base.EnableView();
        _menuBehind = UIService.CurrentMenu;
    }

    private void Decline() => UIService.GoBackPopup();

    private void Accept()
    {
        UIService.GoBackPopup();
        if (LeadsTo != null) UIService.GoToMenu(LeadsTo(_menuBehind));
    }
}
