namespace Varnolo.Save;

/// <summary>The local save and the cloud's, if the player has to choose between them. The local one stays in use until then.</summary>
public sealed record SaveChoice(SaveContents Local, SaveContents Cloud);
