using static SDL.SDL3;

namespace Stagix;

/// <summary>The system's clipboard, which all programs share.</summary>
internal sealed class WindowClipboard : Clipboard
{
    public override string Text
    {
        get => SDL_GetClipboardText() ?? "";
        set => SDL_SetClipboardText(value);
    }
}
