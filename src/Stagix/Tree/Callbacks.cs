namespace Stagix;

/// <summary>The callbacks of whole stages and frames. A component type is only asked for those that it really overrides.</summary>
[Flags]
internal enum Callbacks
{
    None = 0,
    FixedUpdate = 1,
    Update = 2,
    LateUpdate = 4,
    OnFocusChanged = 8,
    OnPaused = 16,
    OnQuit = 32,
}
