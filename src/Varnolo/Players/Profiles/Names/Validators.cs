using Varnolo.Online;

namespace Varnolo.Players.Profiles.Names;

public enum ValidationState { PASS = 0, VALIDATING = 1, FAIL = 2 }

/// <summary>One rule for names that players type.</summary>
public abstract class Validator
{
    /// <summary>How the last text did.</summary>
    public ValidationState IsValid { get; protected set; } = ValidationState.VALIDATING;

    /// <summary>What to tell who breaks it.</summary>
    public abstract CombinedText FailMessage { get; }

    public abstract void Validate(string text);
}

/// <summary>A rule that needs nobody's help.</summary>
public abstract class ClientValidator : Validator;

/// <summary>A rule that somebody else knows, who takes his time. Answers count for the text they were asked about.</summary>
public abstract class ServerValidator : Validator
{
    private readonly List<OnServerValidatedListener> _listeners = [];

    public interface OnServerValidatedListener
    {
        void OnOnServerValidated(ValidationState state);
    }

    public void AddOnServerValidatedListener(OnServerValidatedListener listener)
    {
        if (!_listeners.Contains(listener)) _listeners.Add(listener);
    }

    public void RemoveOnServerValidatedListener(OnServerValidatedListener listener) => _listeners.Remove(listener);

    public void TriggerOnServerValidatedListeners(ValidationState state)
    {
        foreach (var listener in _listeners.ToArray()) listener.OnOnServerValidated(state);
    }

    /// <summary>The text has changed: whatever was known no longer counts.</summary>
    public virtual void Reset() => IsValid = ValidationState.VALIDATING;
}

public sealed class CharacterExceptionValidator(string exceptions) : ClientValidator
{
    public override CombinedText FailMessage => Phrases.NameLetters(CombinedText.Untranslated(exceptions));

    public override void Validate(string text) =>
        IsValid = text.Any(letter => char.IsControl(letter) || exceptions.Contains(letter)) ? ValidationState.FAIL : ValidationState.PASS;
}

/// <summary>Others must be able to read the name.</summary>
public sealed class LettersValidator : ClientValidator
{
    public override CombinedText FailMessage => Phrases.NameRule(Usernames.MinLength, Usernames.MaxLength);

    public override void Validate(string text) => IsValid = PlayerNames.IsReadable(text) ? ValidationState.PASS : ValidationState.FAIL;
}

/// <summary>White space around the name does not count.</summary>
public sealed class LenghtLimitValidator(int minLength, int maxLength) : ClientValidator
{
    public override CombinedText FailMessage => Phrases.NameRule(minLength, maxLength);

    public override void Validate(string text) =>
        IsValid = text.Trim().Length is var length && length >= minLength && length <= maxLength ? ValidationState.PASS : ValidationState.FAIL;
}

/// <summary>No name may hurt those who read it.</summary>
public sealed class ProfanityValidator : ServerValidator
{
    public override CombinedText FailMessage => Phrases.NameRude;

    public override void Validate(string text)
    {
        IsValid = Profanity.Mask(text) == text ? ValidationState.PASS : ValidationState.FAIL;
        TriggerOnServerValidatedListeners(IsValid);
    }
}
