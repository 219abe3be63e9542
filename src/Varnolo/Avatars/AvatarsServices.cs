/*
 * Creates an AvatarService instance and registers it under IAvatarService, the type that
 * AvatarLoader injects.
 */
using Varnolo.Core.Services;

namespace Varnolo.Avatars;

internal static class AvatarsServices
{
    public static void RegisterGlobal(IServiceRegistry services) => services.RegisterService<IAvatarService>(new AvatarService());
}
