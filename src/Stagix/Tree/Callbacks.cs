namespace Stagix;

/// <summary>The callbacks for frames and for the whole stage. A component only receives those that its type overrides.</summary>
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
