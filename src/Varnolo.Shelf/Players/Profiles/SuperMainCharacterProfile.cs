namespace Varnolo.Players.Profiles;

/// <summary>A particularly important boss.</summary>
internal sealed class SuperMainCharacterProfile(string name, string challengerName) : MainCharacterProfile(name, challengerName);
