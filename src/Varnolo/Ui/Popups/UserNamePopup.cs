using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player for the name that others see.</summary>
public sealed partial class UserNamePopup : View, IView<PopupMenu>
{
    private readonly InputBox _name;
    private readonly PopupFrame _frame;
    private readonly MainButton _continue;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }

    public UserNamePopup()
    {
        WayOut = () => UIService.GoBackPopup();
        _continue = new(Phrases.ButtonContinue, OnContinueButtonClicked) { IsInteractable = false };
        _name = new(Phrases.NameHint, Usernames.MaxLength) { Changed = typed => _continue.IsInteractable = Usernames.Read(typed) != null, Submitted = _ => OnContinueButtonClicked() };
        Content = _frame = new PopupFrame(Phrases.NameTitle)
        {
            Hero = Faces.Of("You", Palette.Player),
            Body = [new Paragraph(Phrases.NameRule(Usernames.MinLength, Usernames.MaxLength)), _name.In(Rect.Around(0, 0, PopupFrame.Room, 136))],
            Main = _continue,
            Close = WayOut,
        };
    }

    public PopupMenu ViewType => PopupMenu.UserNameInput;

    protected override void EnableView()
    {
        base.EnableView();
        _name.Text = CharacterManager.Player.Username;
        _frame.Hero = Faces.Of("You", Palette.Player);
    }

    private void OnContinueButtonClicked()
    {
        if (Usernames.Read(_name.Text) is not { } name) return;
        CharacterManager.Player.SetUsername(name);
        SaveGame.ScheduleSave();
        UIService.GoBackPopup();
    }
}
