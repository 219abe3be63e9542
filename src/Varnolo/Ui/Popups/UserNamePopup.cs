using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player for the name that others see.</summary>
public sealed class UserNamePopup : View, IView<PopupMenu>
{
    private readonly InputBox _name;
    private readonly MainButton _continue;
    private CharacterManager _characterManager = null!;
    private ISaveGame _saveGame = null!;
    private UIService _uiService = null!;

    public UserNamePopup()
    {
        WayOut = () => _uiService.GoBackPopup();
        _continue = new("CONTINUE", OnContinueButtonClicked) { IsInteractable = false };
        _name = new("Your name", Usernames.MaxLength) { Changed = typed => _continue.IsInteractable = Usernames.Read(typed) != null, Submitted = _ => OnContinueButtonClicked() };
        Content = new PopupFrame("YOUR NAME")
        {
            Hero = PortraitArt.Portrait(Character.You, Palette.Player),
            Body = [new Paragraph($"{Usernames.MinLength} to {Usernames.MaxLength} letters or digits."), _name.In(Rect.Around(0, 0, PopupFrame.Room, 136))],
            Main = _continue,
            Close = WayOut,
        };
    }

    public PopupMenu ViewType => PopupMenu.UserNameInput;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _characterManager);
        dependencyResolver.Inject(out _saveGame);
        dependencyResolver.Inject(out _uiService);
    }

    protected override void EnableView()
    {
        base.EnableView();
        _name.Text = "";
    }

    private void OnContinueButtonClicked()
    {
        if (Usernames.Read(_name.Text) is not { } name) return;
        _characterManager.Player.SetUsername(name);
        _saveGame.ScheduleSave();
        _uiService.GoBackPopup();
    }
}
