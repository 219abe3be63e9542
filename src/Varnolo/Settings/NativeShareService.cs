using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Settings;

/// <summary>Hands a text to other programs.</summary>
public interface INativeShareService : IService
{
    bool IsItAndroidPlatform { get; }
    bool IsItIosPlatform { get; }

    void ShareMessage(string message, string title);
}

/// <summary>A desktop has no sheet to share from: the text waits in the clipboard for whoever shall get it.</summary>
internal sealed class NativeShareService() : BaseService(autoInitialize: true), INativeShareService
{
    public bool IsItAndroidPlatform => false;
    public bool IsItIosPlatform => false;

    public void ShareMessage(string message, string title)
    {
        Stage.Current.Input.Clipboard.Text = message;
        Log.Info($"[NativeShareService] '{title}' lies in the clipboard");
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
