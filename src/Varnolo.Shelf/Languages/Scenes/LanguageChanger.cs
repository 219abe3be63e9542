using Stagix;

namespace Varnolo.Languages.Scenes;

/// <summary>Waits for a <see cref="LanguageManager"/> to appear whenever this component is enabled.</summary>
internal sealed class LanguageChanger : Stagelet
{
    public bool IsWaiting { get; private set; }

    protected override void OnEnable() => IsWaiting = true;

    protected override void LateUpdate() => IsWaiting = IsWaiting && Stage.Scenes.FindFirst<LanguageManager>() == null;
}
