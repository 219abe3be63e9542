using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Players.Profiles;
using Varnolo.Players.Profiles.Names;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player for the name that others see.</summary>
public sealed partial class UserNamePopup : View, IView<PopupMenu>
{
    private readonly InputBox _name;
    private readonly PopupFrame _frame;
    private readonly ValidateDisplay _rules;
    private readonly MainButton _continue;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial ISaveGame SaveGame { get; }
    [Injected] private partial UIService UIService { get; }

    public UserNamePopup()
    {
        WayOut = () => UIService.GoBackPopup();
        _continue = new(Phrases.ButtonContinue, OnContinueButtonClicked) { IsInteractable = false };
        _rules = new(new LenghtLimitValidator(Usernames.MinLength, Usernames.MaxLength), new CharacterExceptionValidator(Usernames.Forbidden), new ProfanityValidator())
        {
            Rule = Phrases.NameRule(Usernames.MinLength, Usernames.MaxLength), Changed = isGood => _continue.IsInteractable = isGood,
        };
        _name = new(Phrases.NameHint, Usernames.MaxLength) { Changed = _rules.Validate, Submitted = _ => OnContinueButtonClicked() };
        Content = _frame = new PopupFrame(Phrases.NameTitle)
        {
            Hero = Faces.Of("You", Palette.Player),
            Body = [_rules, _name.In(Rect.Around(0, 0, PopupFrame.Room, 136))],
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
        _rules.SetStartingState(_name.Text);
    }

    private void OnContinueButtonClicked()
    {
        if (!_rules.Confirm(_name.Text) || Usernames.Read(_name.Text) is not { } name) return;
        CharacterManager.Player.SetUsername(name);
        SaveGame.ScheduleSave();
        UIService.GoBackPopup();
    }
}
