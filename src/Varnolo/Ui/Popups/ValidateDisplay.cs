using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles.Names;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Popups;

/// <summary>Judges a name while it is typed: the first rule that it breaks is told, and only a good one can be kept.</summary>
/// <param name="validators">In the order in which they are told.</param>
internal sealed class ValidateDisplay(params IReadOnlyList<Validator> validators) : Widget, ServerValidator.OnServerValidatedListener
{
    /// <summary>A pause in typing, after which others are asked.</summary>
    private const float ServerValidationWaitTime = .4f;

    private readonly Label _message = new(Words.Text) { Fit = TextFit.WrapAndShrink };
    private string _text = "";
    private float _wait = float.PositiveInfinity;

    public ValidationState Valid { get; private set; } = ValidationState.VALIDATING;

    /// <summary>Told whether the name can be kept.</summary>
    public Action<bool>? Changed { get; init; }

    /// <summary>What is said as long as there is nothing to say against the name.</summary>
    public required CombinedText Rule { get; init; }

    public override Vector2 PreferredSize => new(PopupFrame.Room, 112);

    public void SetStartingState(string text)
    {
        Validate(text);
        // What the game itself has called him is no mistake of the player's.
        _message.Says = Rule;
        _message.Color = Color.White;
    }

    public void Validate(string text)
    {
        _text = text;
        foreach (var validator in validators.OfType<ClientValidator>()) validator.Validate(text);
        foreach (var validator in validators.OfType<ServerValidator>()) validator.Reset();
        _wait = ServerValidationWaitTime;
        UpdateValidationMessage();
    }

    /// <summary>Asks at once, for who has finished.</summary>
    public bool Confirm(string text)
    {
        Validate(text);
        ValidateServer();
        return Valid == ValidationState.PASS;
    }

    public void OnOnServerValidated(ValidationState state) => UpdateValidationMessage();

    protected override void Build()
    {
        Node.Add(new Stagenode("Message") { _message }.Fill());
        foreach (var validator in validators.OfType<ServerValidator>()) validator.AddOnServerValidatedListener(this);
    }

    protected override void Update()
    {
        _wait -= Stage.Clock.UnscaledDelta;
        if (_wait <= 0) ValidateServer();
    }

    private void ValidateServer()
    {
        _wait = float.PositiveInfinity;
        if (Valid == ValidationState.FAIL) return;
        foreach (var validator in validators.OfType<ServerValidator>()) validator.Validate(_text);
        UpdateValidationMessage();
    }

    private void UpdateValidationMessage()
    {
        var decisive = validators.FirstOrDefault(static validator => validator.IsValid == ValidationState.FAIL)
            ?? validators.FirstOrDefault(static validator => validator.IsValid == ValidationState.VALIDATING);
        Valid = decisive?.IsValid ?? ValidationState.PASS;
        _message.Says = Valid == ValidationState.FAIL ? decisive!.FailMessage : Rule;
        _message.Color = Valid == ValidationState.FAIL ? Coat.Opponent.Top : Color.White;
        Changed?.Invoke(Valid == ValidationState.PASS);
    }
}
