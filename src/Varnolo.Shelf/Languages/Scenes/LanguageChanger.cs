using Stagix;

namespace Varnolo.Languages.Scenes;

/// <summary>Whenever it is enabled, waits for a manager that can translate its scene.</summary>
internal sealed class LanguageChanger : Stagelet
{
    public bool IsWaiting { get; private set; }

    protected override void OnEnable() => IsWaiting = true;

    protected override void LateUpdate() => IsWaiting = IsWaiting && Stage.Scenes.FindFirst<LanguageManager>() == null;
}
