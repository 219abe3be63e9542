/*
 * Registers the global services for settings, device, support email and sharing. GameSettings gets
 * NoHaptics, so the vibration setting is stored but has no physical effect.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Settings.Device;

namespace Varnolo.Settings;

internal static class SettingsServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IDevicePlatformConfigProvider>(DevicePlatformConfig.Instance);
        services.RegisterService(new DeviceService(Stage.Current));
        services.RegisterService(new GameSettings(new NoHaptics()));
        services.RegisterService(new EMailManager());
        services.RegisterService<INativeShareService>(new NativeShareService());
    }
}
