using System.Numerics;
using Stagix;
using Varnolo.Match.Online.Identity;
using Varnolo.Players.Profiles;
using Varnolo.Players.Profiles.Names;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>A text box for the player's name, below the rules for names.</summary>
internal sealed class EditUsernameDisplay : Widget
{
    private const float RulesHeight = 112, InputHeight = 136, Gap = 32;

    private readonly InputBox _editUsernameInput;
    private readonly ValidateDisplay _rules;
    private string _checkedName = "";

    /// <param name="changed">Called when the text changes, with whether the name is valid.</param>
    /// <param name="submitted">Called when the player has finished.</param>
    public EditUsernameDisplay(Action<bool> changed, Action submitted)
    {
        _rules = new(
            new LenghtLimitValidator(Usernames.MinLength, Usernames.MaxLength), new CharacterExceptionValidator(Usernames.Forbidden),
            new LettersValidator(), new ProfanityValidator())
        {
            Rule = Phrases.NameRule(Usernames.MinLength, Usernames.MaxLength), Changed = changed,
        };
        _editUsernameInput = new(Phrases.NameHint, Usernames.MaxLength) { Submitted = _ => submitted() };
    }

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, RulesHeight + Gap + InputHeight);

    public string GetNewUsername() => _editUsernameInput.Text;

    public void DisplayEdit(string username)
    {
        _editUsernameInput.Text = username;
        _checkedName = username;
        _rules.SetStartingState(username);
    }

    /// <inheritdoc cref="TextField.BeginTyping"/>
    public void BeginTyping() => _editUsernameInput.BeginTyping();

    /// <summary>Saves the name. Returns false if it breaks a rule.</summary>
    public bool OnTapConfirm()
    {
        if (!_rules.Confirm(GetNewUsername()) || Usernames.Read(GetNewUsername()) is not { } name) return false;
        MultiplayerManager.Instance!.Identity.UpdateUsername(name);
        return true;
    }

    protected override void Build()
    {
        Node.Add(_rules.In(Rect.Around(0, (InputHeight + Gap) / 2, PopupFrame.ContentWidth, RulesHeight)));
        Node.Add(_editUsernameInput.In(Rect.Around(0, -(RulesHeight + Gap) / 2, PopupFrame.ContentWidth, InputHeight)));
    }

    protected override void Update()
    {
        // The last syllable of a Korean name is still being composed when the player wants to continue. Without it, most names are too short.
        var name = _editUsernameInput.FinishedText;
        if (name == _checkedName) return;
        _checkedName = name;
        _rules.Validate(name);
    }
}
