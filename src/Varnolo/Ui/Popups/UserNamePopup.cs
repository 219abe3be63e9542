using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Asks the player for a name, which other players see.</summary>
internal sealed partial class UserNamePopup : View, IView<PopupMenu>
{
    private readonly EditUsernameDisplay _name;
    private readonly PopupFrame _frame;
    private readonly MainButton _continue;

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial UIService UIService { get; }

    public UserNamePopup()
    {
        OnDismiss = () => UIService.GoBackPopup();
        OnTransitionOnCompleted += () => _name!.BeginTyping();
        _continue = new(Phrases.ButtonContinue, OnContinueButtonClicked) { IsInteractable = false };
        _name = new(isValid => _continue.IsInteractable = isValid, OnContinueButtonClicked);
        _frame = new(Phrases.NameTitle)
        {
            Hero = Faces.Of("You", Palette.Player),
            Body = [_name],
            Main = _continue,
            Close = OnDismiss,
        };
        Content = _frame;
    }

    public PopupMenu ViewType => PopupMenu.UserNameInput;

    protected override void EnableView()
    {
        base.EnableView();
        // The player may have changed their looks since the popup was built.
        _frame.Hero = Faces.Of("You", Palette.Player);
        _name.DisplayEdit(CharacterManager.Player.Username);
    }

    private void OnContinueButtonClicked()
    {
        var isAccepted = _name.OnTapConfirm();
        if (isAccepted) UIService.GoBackPopup();
        // The Enter key has ended typing. Let the player correct the name without a tap.
        else _name.BeginTyping();
    }
}
