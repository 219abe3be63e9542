using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles.Names;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Checks a name while the player types it, and shows the first rule that it breaks.</summary>
/// <param name="validators">The rules, in the order in which they are checked.</param>
internal sealed class ValidateDisplay(params IReadOnlyList<Validator> validators) : Widget, ServerValidator.OnServerValidatedListener
{
    /// <summary>How long to wait after the last key press before asking the server, in seconds.</summary>
    private const float ServerValidationWaitTime = .4f;

    private readonly Label _message = new(Typography.Text) { Fit = TextFit.WrapAndShrink };
    private string _text = "";
    private float _secondsToServerCheck = float.PositiveInfinity;

    /// <summary>The combined result of all rules: valid, invalid, or unknown until the server has checked the name, too.</summary>
    public ValidationState Valid { get; private set; } = ValidationState.VALIDATING;

    /// <summary>Called after each check, with whether the name is valid.</summary>
    public Action<bool>? Changed { get; init; }

    /// <summary>The text to show unless the name breaks a rule.</summary>
    public required CombinedText Rule { get; init; }

    public override Vector2 PreferredSize => new(PopupFrame.ContentWidth, 112);

    public void SetStartingState(string text)
    {
        Validate(text);
        // Don't show an error for a name that the game has suggested.
        _message.Phrase = Rule;
        _message.Color = Color.White;
    }

    /// <summary>Checks a name by the rules that don't need the server. The server is asked when the player has stopped typing.</summary>
    public void Validate(string text)
    {
        _text = text;
        foreach (var validator in validators.OfType<ClientValidator>()) validator.Validate(text);
        foreach (var validator in validators.OfType<ServerValidator>()) validator.Reset();
        _secondsToServerCheck = ServerValidationWaitTime;
        UpdateValidationMessage();
    }

    /// <summary>Checks the final name. Asks the server immediately, and returns false if its answer isn't there yet.</summary>
    public bool Confirm(string text)
    {
        Validate(text);
        ValidateServer();
        return Valid == ValidationState.PASS;
    }

    /// <summary>Called when the server has answered. The validator has already stored the result.</summary>
    public void OnOnServerValidated(ValidationState state) => UpdateValidationMessage();

    protected override void Build()
    {
        Node.Add(new Stagenode("Message") { _message }.Fill());
        foreach (var validator in validators.OfType<ServerValidator>()) validator.AddOnServerValidatedListener(this);
    }

    protected override void Update()
    {
        _secondsToServerCheck -= Stage.Clock.UnscaledDelta;
        if (_secondsToServerCheck <= 0) ValidateServer();
    }

    /// <summary>Asks the server about the name, unless it already breaks another rule.</summary>
    private void ValidateServer()
    {
        _secondsToServerCheck = float.PositiveInfinity;
        if (Valid == ValidationState.FAIL) return;
        foreach (var validator in validators.OfType<ServerValidator>()) validator.Validate(_text);
        UpdateValidationMessage();
    }

    /// <summary>Combines the results of all rules in <see cref="Valid"/>, shows the first broken rule, and reports whether the name is valid.</summary>
    private void UpdateValidationMessage()
    {
        var brokenRule = validators.FirstOrDefault(static validator => validator.State == ValidationState.FAIL);
        var isUnfinished = validators.Any(static validator => validator.State == ValidationState.VALIDATING);
        if (brokenRule != null) Valid = ValidationState.FAIL;
        else if (isUnfinished) Valid = ValidationState.VALIDATING;
        else Valid = ValidationState.PASS;
        _message.Phrase = brokenRule?.FailMessage ?? Rule;
        _message.Color = brokenRule == null ? Color.White : ColorScheme.Opponent.Top;
        Changed?.Invoke(Valid == ValidationState.PASS);
    }
}
