/*
 * Maps the prompt's JSON to nested records, from the prompt through its content to the bullets,
 * and exposes them through a remote config provider, both injected by interface and as a static
 * property.
 */
using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.LiveOps.Consent;

internal interface IATTPromptConfigProvider : IRemoteConfigDataProvider<ATTPromptConfigData>;

public sealed record PromptBulletPoint([property: JsonProperty("id")] string Id, [property: JsonProperty("text")] string Text);

public sealed record PromptBodyContent([property: JsonProperty("introLine")] string IntroLine, [property: JsonProperty("bullets")] PromptBulletPoint[] Bullets);

public sealed record ATTPromptContent(
    [property: JsonProperty("header")] string Header,
    [property: JsonProperty("content")] PromptBodyContent Content,
    [property: JsonProperty("subText")] string SubText,
    [property: JsonProperty("buttonText")] string ButtonText);

public sealed class ATTPromptConfigData : IValidatedConfigData
{
    /// <summary>
    /// Null if the JSON lacks this key; ATTPromptView.SetupPrompt then returns without showing
    /// anything.
    /// </summary>
    [JsonProperty("att_preprompt")] public ATTPromptContent? AttPreprompt { get; set; }

    /// <summary>
    /// Fails if the prompt, its content or the bullet array is null, because SetupPrompt reads
    /// through all three unchecked. An empty array passes, as do missing texts.
    /// </summary>
    public bool ValidateData() => AttPreprompt is { Content.Bullets: not null };
}

/// <summary>The texts that explain why the game asks for permission to track the player.</summary>
internal sealed class ATTPromptConfigProvider : RemoteConfig<ATTPromptConfigProvider, ATTPromptConfigData>, IATTPromptConfigProvider
{
    private ATTPromptConfigProvider() { }

    public static ATTPromptConfigData AttPromptConfigData => Instance.Data;

    protected override string DataPath => "Data/ATTPrompt";
    protected override string RemoteConfigPath => "attPrompt";
}
