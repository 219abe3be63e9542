using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Settings;

/// <summary>Shares text with other programs.</summary>
public interface INativeShareService : IService
{
    bool IsItAndroidPlatform { get; }
    bool IsItIosPlatform { get; }

    void ShareMessage(string message, string title);
}

/// <summary>Copies the text to the clipboard, because desktop systems have no share menu.</summary>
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
