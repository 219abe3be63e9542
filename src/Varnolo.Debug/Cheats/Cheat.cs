namespace Varnolo.Debug.Cheats;

/// <summary>Something that only testers can do, by its name.</summary>
/// <param name="Argument">What follows the name, as the list shows it.</param>
/// <param name="Read">Turns the argument into what to do; null when it makes no sense.</param>
/// <param name="BeginsAnew">Running screens cannot follow the change, so the game begins anew.</param>
internal sealed record Cheat(string Name, string Argument, string Effect, Func<string, Action?> Read, bool BeginsAnew = false);

/// <summary>A cheat with an argument that it has understood.</summary>
internal sealed record CheatCall(Cheat Cheat, Action Run);
