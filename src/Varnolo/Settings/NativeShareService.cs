using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Settings;

/// <summary>Passes a text to other programs.</summary>
public interface INativeShareService : IService
{
    bool IsItAndroidPlatform { get; }
    bool IsItIosPlatform { get; }

    void ShareMessage(string message, string title);
}

/// <summary>A desktop has no share menu, so the text is copied to the clipboard instead.</summary>
internal sealed class NativeShareService() : BaseService(autoInitialize: true), INativeShareService
{
    public bool IsItAndroidPlatform => false;
    public bool IsItIosPlatform => false;

    public void ShareMessage(string message, string title)
    {
        Stage.Current.Input.Clipboard.Text = message;
        Log.Info($"[NativeShareService] Copied '{title}' to the clipboard");
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
