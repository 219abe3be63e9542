using Stagix;

namespace Varnolo.Languages.Scenes;

/// <summary>Tells buttons that change the language whether they still have to wait for the <see cref="LanguageManager"/>.</summary>
internal sealed class LanguageChanger : Stagelet
{
    /// <summary>True from the moment when this component is enabled until a manager has been loaded.</summary>
    public bool IsWaiting { get; private set; }

    protected override void OnEnable() => IsWaiting = true;

    protected override void LateUpdate() => IsWaiting = IsWaiting && Stage.Scenes.FindFirst<LanguageManager>() == null;
}
