namespace Varnolo.Debug.Cheats;

/// <summary>A named command that only testers can use.</summary>
/// <param name="Argument">The argument's format, as shown in the list.</param>
/// <param name="Read">Parses the argument and returns the action to run, or null if the argument is invalid.</param>
/// <param name="RestartsGame">Whether the game must restart afterwards, because open screens don't reflect the change.</param>
internal sealed record Cheat(string Name, string Argument, string Effect, Func<string, Action?> Read, bool RestartsGame = false);

/// <summary>A cheat with its parsed argument, ready to run.</summary>
internal sealed record CheatCall(Cheat Cheat, Action Run);
