using Stagix;

namespace Varnolo.Languages.Scenes;

/// <summary>Whenever it's enabled, waits until a <see cref="LanguageManager"/> has been loaded.</summary>
internal sealed class LanguageChanger : Stagelet
{
    public bool IsWaiting { get; private set; }

    protected override void OnEnable() => IsWaiting = true;

    protected override void LateUpdate() => IsWaiting = IsWaiting && Stage.Scenes.FindFirst<LanguageManager>() == null;
}
